/** What a text means as an address, if it is one. */
export function addressOf(text: string | undefined, base: string): URL | undefined {
  try {
    return text ? new URL(text, base) : undefined
  } catch {
    return undefined
  }
}

/** Reads an address; undefined if the text is none. */
export function addressOf(text: string | undefined, base: string): URL | undefined {
  try {
    return text ? new URL(text, base) : undefined
  } catch {
    return undefined
  }
}

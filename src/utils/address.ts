/** Reads an address; undefined if the text is none. */
export function addressOf(text: string | undefined, base: string): URL | undefined {
  try {
    return text ? new URL(text, base) : undefined
  } catch {
    return undefined
  }
}

function decoded(letters: string): string {
  try {
    return decodeURIComponent(letters)
  } catch {
    return letters // they are in another code than UTF-8
  }
}
/** The name of the file at an address, as people read it. A "%" can also stand for itself. */
export const fileAt = ({ pathname }: URL): string =>
  pathname.slice(pathname.lastIndexOf('/') + 1).replace(/(%[\da-f]{2})+/gi, decoded)

/** The address of a web page, if it is one: scripts, files and half addresses are not shown. */
export function webAddress(text: string | undefined, base = location.href): URL | undefined {
  if (!text || !URL.canParse(text, base)) return undefined
  const url = new URL(text, base)
  return url.protocol === 'https:' || url.protocol === 'http:' ? url : undefined
}

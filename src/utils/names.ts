/** Device names, group levels and the like: letters, digits, Chinese characters and # & - ! */
export const regName = /^[A-Za-z0-9\u4E00-\u9FA5#&\-!]+$/

/** Whether a new name is allowed. Characters of the old name may stay. */
export const isNameAllowed = (name: string, old = '') =>
  regName.test(name) || [...name].every((char) => regName.test(char) || old.includes(char))

const isWide = (text: string, at: number) => text.charCodeAt(at) > 0xff

/** The length that name limits speak of: a wide character counts two. */
export function countNameLength(text = ''): number {
  let length = 0
  for (let at = 0; at < text.length; at++) length += isWide(text, at) ? 2 : 1
  return length
}

/** Shortens a text to a length by leaving out what stands before `end`, where somebody has just typed or pasted. */
export function cutAt(text: string, end: number, limit: number, lengthOf = countNameLength): string {
  const after = text.slice(end)
  let room = limit - lengthOf(after)
  let kept = ''
  for (const char of text.slice(0, end)) {
    room -= lengthOf(char)
    if (room < 0) break
    kept += char
  }
  return kept + after
}

/** Shortens a text to a width; a wide character takes 1, any other a half. */
export function simplifyStr(text = '', limit = 12): string {
  let width = 0
  for (let at = 0; at < text.length; at++) {
    width += isWide(text, at) ? 1 : 0.5
    // the last character that fits gives way to the dots
    if (width > limit) return `${text.slice(0, Math.max(0, at - 1))}...`
  }
  return text
}

import { inChinese } from '@/locale'

/** Names, days or dates as a list: "A、B" in Chinese, "A, B" elsewhere. */
export const listed = (parts: readonly string[]) => parts.join(inChinese() ? '、' : ', ')
/** The name of a document, in the marks that Chinese gives it. */
export const titled = (name: string) => (inChinese() ? `《${name}》` : name)
/** What follows a text in brackets. */
export const bracketed = (text: string | number) => (inChinese() ? `（${text}）` : ` (${text})`)

/** Puts words beside each other. Chinese ones follow each other without a space. */
export const join = (...words: (string | number)[]) =>
  words.reduce<string>((text, word) => text + (!text || /[\u2E80-\uFFEF]$/.test(text) ? '' : ' ') + word, '')

import { inChinese, t } from '@/locale'

/** Names, days or dates as a list: "A、B" in Chinese, "A, B" elsewhere. */
export const listed = (parts: readonly string[]) => parts.join(inChinese() ? '、' : ', ')
/** The name of a document: in Chinese it has marks of its own. */
export const titled = (name: string) => (inChinese() ? `《${name}》` : name)
/** A text in brackets, to put behind another. */
export const bracketed = (text: string | number) => (inChinese() ? `（${text}）` : ` (${text})`)

/** Joins words, with a space between them unless the first ends in Chinese. */
export const join = (...words: (string | number)[]) =>
  words.reduce<string>((text, word) => text + (!text || /[\u2E80-\uFFEF]$/.test(text) ? '' : ' ') + word, '')

/** "Fan speed 3": in a row of other words a bare figure says nothing. */
export const ofFan = (speed: string) => (/^\d+$/.test(speed) ? `${t('page.device.detail.windSpeed')} ${speed}` : speed)

/** Puts words beside each other. Chinese ones follow each other without a space. */
export const join = (...words: (string | number)[]) =>
  words.reduce<string>((text, word) => text + (!text || /[\u2E80-\uFFEF]$/.test(text) ? '' : ' ') + word, '')

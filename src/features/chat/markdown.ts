import purify from 'dompurify'
import { Marked } from 'marked'

const escaped = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** Markup of its own is shown as it is written, and a picture would tell its owner who reads. */
const marked = new Marked({
  gfm: true,
  breaks: true,
  renderer: { html: ({ text }) => escaped(text), image: ({ text }) => escaped(text) },
})

/** While a text is typed out, or once it was stopped, bold words in it may lack their end. */
const closed = (text: string) => ((text.match(/\*\*/g) ?? []).length % 2 ? `${text}**` : text)

/** What the assistant writes, as markup that can do no harm. */
export const html = (text: string): string =>
  purify.sanitize(marked.parse(closed(text), { async: false }), { FORBID_TAGS: ['img', 'style', 'form', 'input'] })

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

// the cursor is written into the text, or it would stand below a list
const CURSOR = '\uE000'

/** What the assistant writes, as markup that can do no harm; while it is `typing`, with a cursor at the end. */
export function html(text: string, typing = false): string {
  const own = text.replaceAll(CURSOR, '')
  const markup = marked.parse(closed(typing ? own + CURSOR : own), { async: false })
  // cleaned last: nothing is put into markup that is clean
  return purify.sanitize(markup.replace(CURSOR, '<i class="cursor">|</i>'), {
    FORBID_TAGS: ['img', 'style', 'form', 'input'],
  })
}

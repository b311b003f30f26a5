import purify from 'dompurify'
import { Marked } from 'marked'

const escaped = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** HTML in an answer is shown as text. So are pictures: loading one would tell its server who reads the answer. */
const marked = new Marked({
  gfm: true,
  breaks: true,
  renderer: { html: ({ text }) => escaped(text), image: ({ text }) => escaped(text) },
})

/** Ends bold words whose closing "**" has not been typed yet, or never will be since the answer was stopped. */
const closed = (text: string) => ((text.match(/\*\*/g) ?? []).length % 2 ? `${text}**` : text)

// the cursor has to be part of the text: added to the finished markup it would stand below a list
const CURSOR = '\uE000'

/** What the assistant writes, as markup that can do no harm; while it is `typing`, with a cursor at the end. */
export function html(text: string, typing = false): string {
  const own = text.replaceAll(CURSOR, '')
  const markup = marked.parse(closed(typing ? own + CURSOR : own), { async: false })
  // cleaned last, since anything added afterwards would not be checked
  return purify.sanitize(markup.replace(CURSOR, '<i class="cursor">|</i>'), {
    FORBID_TAGS: ['img', 'style', 'form', 'input'],
  })
}

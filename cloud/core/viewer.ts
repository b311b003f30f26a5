/**
 * Shows a report in the whole window. The part of the address behind "#" names it as `url`, either encoded or with the
 * report's own query as further fields. Only the path is taken from it, so nothing but reports of this cloud is shown.
 * It draws the lines of `pdf.ts` itself, since phones and frames show no PDF.
 */
export const viewerPage = `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Report</title>
<style>body{margin:0;padding:8px;background:#d9dde6;font:13px/1.65 system-ui}article{min-height:141vw;box-sizing:border-box;margin:0 auto 8px;max-width:50rem;padding:9%;background:#fff;color:#111}p{margin:0;min-height:1.65em;white-space:pre-wrap}.big{font-size:1.4em;line-height:1.3}@media(min-width:50rem){article{min-height:70rem}}@media(prefers-color-scheme:dark){body{background:#020d20}}</style>
<script>
const add = (to, tag, text = '') => to.appendChild(Object.assign(document.createElement(tag), { textContent: text }))
function draw(file) {
  for (const [, page] of file.matchAll(/stream\\n([^]*?)\\nendstream/g)) {
    const sheet = add(document.body, 'article')
    for (const line of page.split('T*').slice(0, -1)) {
      const runs = [...line.matchAll(/\\/F(\\d) (\\d+) Tf <(.*?)> Tj/g)]
      const letters = ([, font, , hex]) => hex.match(font === '1' ? /../g : /..../g).map((code) => String.fromCharCode(parseInt(code, 16))).join('')
      add(sheet, 'p', runs.map(letters).join('')).className = runs[0]?.[2] > 12 ? 'big' : ''
    }
  }
}
async function show() {
  const [, first = '', more = ''] = /[?]url=([^&]*)&?(.*)/.exec(location.hash) ?? []
  document.body.replaceChildren()
  try {
    const report = new URL(decodeURIComponent(first) + (more && '?' + more), location.href)
    const answer = report.pathname.startsWith('/files/reports/') && (await fetch(new URL(report.pathname + report.search, location.href)))
    if (!answer.ok) throw new Error()
    draw(await answer.text())
  } catch {
    add(document.body, 'p', 'There is no such report.')
  }
}
addEventListener('hashchange', show)
addEventListener('DOMContentLoaded', show)
</script><body></body>`

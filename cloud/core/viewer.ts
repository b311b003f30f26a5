/**
 * Shows a report in the whole window. The part of the address behind "#" names it as `url`, either encoded or with the
 * report's own query as further fields. Only the path is taken from it, so nothing but reports of this cloud is shown.
 */
export const viewerPage = `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Report</title>
<style>html,body{height:100%;margin:0;font:16px system-ui}object{display:block;width:100%;height:100%}p{padding:2rem}</style>
<script>
function show() {
  const [first = '', ...more] = (location.hash.split('?url=')[1] ?? '').split('&')
  let report
  try {
    report = new URL(decodeURIComponent(first) + (more.length ? '?' + more.join('&') : ''), location.origin)
  } catch {}
  document.body.replaceChildren()
  if (!report?.pathname.startsWith('/files/reports/')) {
    document.body.append(Object.assign(document.createElement('p'), { textContent: 'There is no such report.' }))
    return
  }
  const link = Object.assign(document.createElement('a'), { href: report.pathname + report.search, textContent: 'Open the report' })
  const text = document.createElement('p')
  text.append(link)
  const view = Object.assign(document.createElement('object'), { type: 'application/pdf', data: link.href })
  view.append(text) // where no PDF can be drawn
  document.body.append(view)
}
addEventListener('hashchange', show)
addEventListener('DOMContentLoaded', show)
</script><body></body>`

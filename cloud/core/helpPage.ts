/**
 * Builds one page as a string when the module loads, so the hotline is fixed from then on; an
 * unset or empty variable gives the default number. All else happens in the browser: the script
 * picks English if the address has a non-empty `locale`, whatever its value, and Chinese
 * otherwise, while dark colours need `dark` to be exactly `true`. It then fills in title and
 * topics as plain text and reports `helpLoadComplete` last, when the content is in place. Both
 * messages have the form `{ data: [{ action }] }`. Within the template, `${` and backslashes are
 * read here, before the browser sees them.
 */
const HOTLINE = process.env.HOTLINE || '400-000-0000'

/**
 * Stands in for the web page with help and feedback. It is told the application, the theme and the language, and posts
 * to the app around it that it has loaded and that the user wants to go back.
 */
export const helpPage = `<!doctype html><html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Help</title>
<style>
:root{color-scheme:light;--page:#e6f1ff;--card:#fff;--text:#000e4d;--blue:#1962ff}
:root.dark{color-scheme:dark;--page:#020d20;--card:#242942;--text:#f7f7f7;--blue:#6ba3ff}
body{margin:0;padding:0 16px 32px;background:var(--page);color:var(--text);font:15px/1.5 system-ui}
header{display:grid;grid-template-columns:44px 1fr 44px;align-items:center;height:44px;margin:0 -8px 8px;text-align:center;font-size:17px;font-weight:600}
header button{height:44px;border:0;background:none;color:inherit;font-size:30px;line-height:1}
details{margin-bottom:12px;padding:0 16px;border-radius:18px;background:var(--card)}
summary{display:flex;justify-content:space-between;align-items:center;gap:16px;padding:14px 0;font-weight:600;cursor:pointer;list-style:none}
summary::-webkit-details-marker{display:none}
summary::after{content:'';flex:none;width:7px;height:7px;margin:-4px 4px 0;border:solid #8691b4;border-width:0 2px 2px 0;transform:rotate(45deg)}
[open] summary::after{margin-top:4px;transform:rotate(225deg)}
details p{margin:0;padding-bottom:16px}
a{color:var(--blue)}
</style></head><body><header><button>‹</button><span></span></header><main></main>
<script>
const ask = new URLSearchParams(location.search)
const tell = (action) => parent.postMessage({ data: [{ action }] }, '*')
const cn = {
  title: '帮助与反馈', back: '返回',
  topics: [
    ['设备显示离线怎么办？', '请先检查现场的电源和网关的信号。网关恢复联网后，设备会在几分钟内重新上线。'],
    ['为什么无法控制某台设备？', '设备可能离线、被锁定或由现场控制，设备卡片上有相应标识。控制水机还需要相应权限，请联系项目管理员。'],
    ['如何一次控制多台设备？', '在设备页点击“批量控制”，选择设备后设置指令。执行结果可在运行日志中查看。'],
    ['如何反馈问题？', '请拨打售后热线 ${HOTLINE}，或在“我的”中开启售后助手，工程师会主动联系您。'],
  ],
}
const en = {
  title: 'Help & feedback', back: 'Back',
  topics: [
    ['A unit is offline', 'Check the power on site and the signal of the gateway first. Once the gateway is connected again, its units come back within minutes.'],
    ['A unit cannot be controlled', 'It may be offline, locked or run on site: the marks on its card tell. Chillers also take a right, which the manager of the project can give you.'],
    ['Control many units at once', 'Tap "Batch control" in the device tab, choose the units and set the command. The task log tells how it went.'],
    ['Tell us about a problem', 'Call the service line, ${HOTLINE}, or switch on the after-sale helper in "Me": an engineer calls you back.'],
  ],
}
const texts = ask.get('locale') ? en : cn
if (ask.get('dark') === 'true') document.documentElement.className = 'dark'
document.querySelector('span').textContent = texts.title
const back = document.querySelector('button')
back.ariaLabel = texts.back
back.onclick = () => tell('clickHelpBack')
for (const [question, reply] of texts.topics) {
  const topic = document.createElement('details')
  topic.append(Object.assign(document.createElement('summary'), { textContent: question }))
  topic.append(Object.assign(document.createElement('p'), { textContent: reply }))
  document.querySelector('main').append(topic)
}
tell('helpLoadComplete')
</script></body></html>`

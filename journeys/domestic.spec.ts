/*
 * Journeys through the domestic app in which companies sign up, colleagues are invited, and
 * feedback and repair orders are sent. The cloud's modules are imported directly, so a journey can
 * read codes from `mailbox`, look at a building's state and plant a lost answer in `troubles`. The
 * losses are planted right before the step that meets them, and the check after each journey makes
 * sure that none is left over.
 */
import { buildingOf } from '../cloud/building/units'
import { now, setClock } from '../cloud/core/clock'
import { troubles } from '../cloud/core/serve'
import { mailbox } from '../cloud/people'
import { runningIn } from '../cloud/powerPlant/gridTasks'
import { sites } from '../cloud/projects'
import { expect, test, type App } from './app'

test.use({ market: 'cn' })
// An entry that remains means that the planted loss was never met, so the journey did not test
// what it meant to.
test.afterEach(() => expect([...troubles.keys()], 'answers that nobody waited for').toEqual([]))

/** the smallest picture there is */
const PICTURE = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='

async function addLicence(app: App) {
  // The wait has to begin before the tap, or the event could pass unnoticed. It is awaited only
  // after the consent, which comes before the file is chosen.
  const asked = app.page.waitForEvent('filechooser')
  await app.button('上传营业执照').tap()
  await app.dialog.getByRole('button', { name: '同意' }).tap()
  await (await asked).setFiles({ name: '执照.png', mimeType: 'image/png', buffer: Buffer.from(PICTURE, 'base64') })
  await expect(app.front.getByRole('img', { name: '营业执照' })).toBeVisible()
}

/** Newcomers are shown once what shortcuts are good for. */
async function seeGuide(app: App) {
  await expect(app.front).toContainText('快捷控制')
  // Jumps to the end of the slides, where the closing button is tapped. `void` keeps the callback
  // from returning the number assigned.
  await app.front.locator('.slides').evaluate((slides) => void (slides.scrollLeft = slides.scrollWidth))
  await app.button('我知道了！').tap()
}

/** The only application that waits is answered by staff. */
async function approve(app: App, words: string) {
  // A page of its own in the same context, so the app stays where it is meanwhile.
  const staff = await app.page.context().newPage()
  await staff.goto(`${app.url}staff`)
  // Exactly one application may wait. This also shows that an application whose answer was lost
  // has not been filed twice.
  await expect(staff.getByRole('listitem')).toHaveCount(1)
  await expect(staff.getByRole('listitem')).toContainText(words)
  await staff.getByRole('button', { name: 'Approve' }).click()
  // Closing before this text appears could cut the approval short.
  await expect(staff.getByText('Nobody waits.')).toBeVisible()
  await staff.close()
}

test('a company signs up, staff let it in, and its building is there', async ({ app }) => {
  const phone = '13912340000'
  await app.start()
  await app.button('注册账号').tap()
  // Names match as substrings unless `exact` is set, and several labels of this form share
  // characters.
  const field = (name: string) => app.front.getByRole('textbox', { name, exact: true })
  for (const [name, text] of [
    ['姓名', '赵小燕'],
    ['手机号', phone],
    ['公司名称', '绿洲置业有限公司'],
    ['公司地址', '文三路9号'],
    ['项目名称', '绿洲大厦'],
    ['邮箱', 'zhao@lvzhou.example'],
  ] as const)
    await field(name).fill(text)
  // `all()` does not wait for elements, but the form is there by now, since the fields above have
  // been filled. Each password field gets the same text.
  for (const password of await app.front.locator('input[type=password]').all()) await password.fill('Gruen#2026')
  await app.front.getByRole('checkbox').tap()
  await app.button('获取验证码').tap()
  // The newest message is expected in front. While the mailbox is empty this yields undefined and
  // the poll goes on.
  await expect.poll(() => mailbox[0]?.to).toBe(phone)
  await field('验证码').fill(mailbox[0]!.code)
  await app.button('请选择城市/地区').tap()
  // Province, city and district are picked in this order, each from the choices that the step
  // before has opened.
  for (const name of ['浙江省', '杭州市', '西湖区']) await app.dialog.getByRole('radio', { name }).tap()
  await app.dialog.getByRole('button', { name: '确定' }).tap()
  await addLicence(app)

  // The first answer is lost, yet the applicant must still be told of success, and `approve` must
  // find a single application.
  troubles.set('registerVom', { lose: true, times: 1 })
  await app.front.getByRole('button', { name: '注册账号' }).tap()
  await expect(app.dialog).toContainText('申请成功')
  await app.dialog.getByRole('button', { name: '我知道了' }).tap()
  await expect(app.front).toContainText('正在审批中')

  // Called before and after the approval: the first time it must end in a notice that the
  // application is being looked at, the second time in the app.
  const signIn = async () => {
    await app.start()
    await app.front.locator('input').first().fill(phone)
    await app.front.locator('input').nth(1).fill('Gruen#2026')
    await app.front.getByRole('checkbox').tap()
    await app.button('登录').tap()
  }
  await signIn()
  await expect(app.toast).toContainText('正在审核中')
  await approve(app, '绿洲置业有限公司')
  await signIn()
  await seeGuide(app)
  await expect(app.front).toContainText('绿洲大厦')
  // The first digit must not be 0, so at least one unit is running.
  await expect(app.button(/^运行 [1-9]/)).toBeVisible()

  await app.dialog.getByRole('button', { name: '一键开启' }).tap()
  await app.dialog.getByRole('button', { name: '确定' }).tap()
  await expect(app.front.getByRole('switch')).toBeChecked()
  await expect(app.front).toContainText(phone)
})

test('a new colleague opens the app with a code, but neither with a wrong one nor with one twice', async ({ app }) => {
  const phone = '13912345555'
  await app.enter('marta')
  await app.go('pages/permission/index')
  await app.button('新建人员').tap()
  await app.front.getByPlaceholder('请输入姓名').fill('李工')
  await app.front.getByPlaceholder('请输入手机号').fill(phone)
  await app.front.getByText('请选择角色').tap()
  await app.dialog.getByText('楼层同事').tap()
  await app.dialog.getByRole('button', { name: '确定' }).tap()
  await app.button('下一步').tap()
  await app.front.getByRole('checkbox', { name: 'C座' }).tap()
  await app.button('完成').tap()
  await expect(app.dialog).toContainText(`${phone} 可通过手机验证码登录`)
  await app.dialog.getByRole('button', { name: '确定' }).tap()
  await expect(app.front).toContainText(phone)
  await app.back()
  await app.go('pages/user/setting/index')
  await app.button('退出登录').tap()
  await app.dialog.getByRole('button', { name: '退出登录' }).tap()

  await app.button('手机验证码登录').tap()
  await app.front.locator('input').first().fill(phone)
  await app.front.getByRole('checkbox').tap()
  await app.button('获取验证码').tap()
  const field = app.front.getByRole('textbox', { name: '输入验证码' })
  // The code can be typed at once, without a tap into the field.
  await expect(field).toBeFocused()
  const { code } = mailbox[0]!
  // Makes sure that the code is wrong: 123456 is used unless that happens to be the right one,
  // then 654321.
  await field.fill(code === '123456' ? '654321' : '123456')
  await expect(app.toast).toContainText('验证码错误')
  // The right code is sent but its answer is lost, so the colleague sees no response and has to
  // ask for another code.
  troubles.set('login', { lose: true, times: 1 })
  await field.fill(code)
  await expect(app.toast).toContainText('没有响应')
  await app.button(/^重新发送/).tap()
  // Without this wait the old code could be read from the mailbox and typed a second time.
  await expect.poll(() => mailbox[0]!.code).not.toBe(code)
  await field.fill(mailbox[0]!.code)
  await seeGuide(app)
  // The invitation ticked one building, and this is the number of units the colleague gets to see.
  await expect(app.front).toContainText('总数12台')
})

test('a company that has yet to prove who it is does so, and staff see it once', async ({ app }) => {
  await app.enter('marta')
  await app.go('pages/user/index')
  // The first company is verified already. The same words at the end therefore count only because
  // the state of verification in progress is seen in between.
  await expect(app.front).toContainText('已认证')
  await app.button(/^北港置业有限公司/).tap()
  await app.dialog.getByRole('radio', { name: /晨光物业管理有限公司/ }).tap()
  await app.dialog.getByRole('button', { name: '确定' }).tap()
  await app.dialog.getByRole('button', { name: '去认证' }).tap()
  await addLicence(app)
  // With the answer lost once, the company must still end up with one application, which `approve`
  // checks.
  troubles.set('verifyTenant', { lose: true, times: 1 })
  await app.button('提交认证').tap()
  await app.dialog.getByRole('button', { name: '我知道了' }).tap()
  await expect(app.button(/^运行 \d/)).toBeVisible()
  await app.go('pages/user/index')
  await expect(app.front).toContainText('认证中')
  await approve(app, '晨光物业管理有限公司')
  // Leaving for the settings and coming back brings the page up again, now with the decision of
  // the staff.
  await app.go('pages/user/setting/index')
  await app.back()
  await expect(app.front).toContainText('已认证')
})

test('while the grid asks for less, the home asks once how that feels', async ({ app, clock }) => {
  const building = buildingOf(sites.get('1002')!)
  // Moves the cloud's clock on by half an hour at a time, say 09:20, 09:50, 10:20, until a task
  // runs in this building. The phone does not follow during the search.
  while (!runningIn(building)) setClock(now() + 30 * 60_000, 1)
  // Brings the phone to the time that was found. This comes before entering, so that the app
  // starts with the same time as the cloud.
  await clock.set(now())
  await app.enter('marta')
  await app.go('pages/project-list/index')
  await app.front.getByText('商务楼7号').tap()
  // Waits until the other building is in place, as the task runs there and not in the one marta
  // starts with.
  await expect(app.front).toContainText('96台')
  await app.start()
  const badge = app.button('正在响应电力需求任务')
  await badge.tap()
  await app.dialog.getByRole('radio', { name: '稍暖' }).tap()
  await app.dialog.getByRole('textbox').fill('会议室有点热')
  troubles.set('feedbackSubmit', { lose: true, times: 1 })
  await app.dialog.getByRole('button', { name: '提交反馈' }).tap()
  await expect(app.dialog).toHaveCount(0)
  // Looks into the cloud itself: the choice 稍暖 must have arrived as level '5', together with the
  // text, although the answer was lost.
  expect(runningIn(building)!.feedback).toEqual({ comfortLevel: '5', suggestion: '会议室有点热' })
  await badge.tap()
  await expect(app.dialog).toContainText('会议室有点热')
  // Opened again, the dialog shows what was said but takes no second answer.
  await expect(app.dialog.getByRole('button', { name: '提交反馈' })).toHaveCount(0)
  await app.back()
  await app.button('虚拟电厂').tap()
  await expect(app.front).toContainText('响应任务')
})

test('all faults are reported for repair with one order', async ({ app }) => {
  await app.enter('marta')
  await app.go('pages/zef-device/index')
  await app.button('批量报修').tap()
  // `\1` repeats the first number, so (7/7) fits and (6/7) does not: all the devices offered are
  // chosen.
  await expect(app.front).toContainText(/报修设备.*\((\d+)\/\1\)/)
  troubles.set('afterServiceOrder', { lose: true, times: 1 })
  await app.button('提交').tap()
  await expect(app.dialog).toContainText('报修单已提交')
  await app.dialog.getByRole('button', { name: '关闭' }).tap()
  await app.go('pages/zef-event/index')
  await expect(app.front.locator('article').first()).toContainText('已报修')
  // The check above has waited for the first card, otherwise this one would also pass on an empty
  // list.
  await expect(app.front).not.toContainText('未报修')
})

test('chillers are reported once, although nobody hears that the order has arrived', async ({ app }) => {
  await app.enter('hanna')
  await app.go('pages/water-fault/index')
  await app.button('快速报修').tap()
  await app.dialog.getByRole('button', { name: '确定' }).tap()
  // The order may be sent only when the chillers have been filled in.
  await expect(app.front).toContainText(/冷水机组/)
  // The order arrives but its answer does not, and the user must still read that it was submitted.
  troubles.set('postCreateRepairOrder', { lose: true, times: 1 })
  await app.button('提交').tap()
  await expect(app.dialog).toContainText('报修单已提交')
})

/*
 * Takes a grid task from its arrival to its rejection and then removes a group of devices from
 * later tasks. The cloud's clock runs in the same process, so newTask can move it on until a
 * suitable task is there. The page is opened only after that and finds the task at the top.
 */
import { now, setClock } from '../cloud/core/clock'
import { expect, test, type App } from './app'

const MINUTE = 60_000

/** Waits until the grid gives a task that can be rejected. */
async function newTask(app: App) {
  const base = 'apps-virtual-power-plant/v1'
  for (let tries = 0; tries < 1000; tries++) {
    const { data } = await app.call('GET', `${base}/app/pageTaskByProject?projectCode=P1002&pageSize=1`)
    const { assignmentId, responseStatus } = data[0]
    // Two conditions make a task fit: a status of 0 in the list and a level above 0, which is read
    // from the task itself.
    if (responseStatus === 0) {
      const { data: task } = await app.call('GET', `${base}/task/getByEvtId?assignmentId=${assignmentId}`)
      if (task.responseLevel > 0) return
    }
    // Goes 25 minutes on and asks again; 1000 tries cover about 17 days before the test gives up.
    setClock(now() + 25 * MINUTE, 0)
  }
  throw new Error('no such task')
}

test('a task of the grid is rejected in time, and fewer devices take part in the next', async ({ app }) => {
  await app.page.addLocatorHandler(app.page.getByRole('button', { name: 'No more reminders this month' }), (later) =>
    later.tap(),
  )
  await app.enter('marta')
  await app.go('pages/project-list/index')
  await app.front.getByText('Kontorhaus 7').tap()
  await expect(app.front).toContainText('Kontorhaus 7')
  await newTask(app)
  await app.go('pages/virtual-factory/index')

  // The introduction has four steps, and each text is awaited before its button, since three of
  // the buttons share a name.
  for (const [words, on] of [
    ['signed agreement', 'Next'],
    ['notified of new tasks', 'Next'],
    ['which devices', 'Next'],
    ['subsidy status', 'Got it'],
  ] as const) {
    await expect(app.front.getByRole('dialog')).toContainText(words)
    await app.button(on).tap()
  }
  await app.dialog.getByRole('button', { name: 'Not now' }).tap()

  const task = app.front.locator('article').first()
  await expect(task).toContainText('Task pending response')
  await task.getByRole('button').tap()
  // The button carries the time left, in minutes or seconds, as in "Reject (12min)".
  await app.front.getByRole('button', { name: /^Reject \(\d+(min|s)\)$/ }).tap()
  await app.dialog.getByRole('button', { name: 'Reject task' }).tap()
  // An empty reason is turned down while the dialog stays open to be filled in.
  await expect(app.toast).toHaveText('Please say why you reject it')
  await app.dialog.getByRole('textbox').fill('Trade fair')
  await app.dialog.getByRole('button', { name: 'Reject task' }).dblclick()
  await expect(app.page.getByText('Rejected successfully')).toBeVisible()
  await expect(task).toContainText('Task rejected')

  await app.front.getByRole('button', { name: /^Response device/ }).tap()
  const account = app.front.locator('.account').first()
  // A text such as "12 / 12" becomes the numbers 12 and 12: those taking part and all.
  const [taking, all] = (await account.locator('bdi').innerText()).split(' / ').map(Number)
  expect(taking).toBe(all)
  await account.tap()
  await expect(app.button('OK')).toBeDisabled()
  const group = app.front.locator('.pick').first()
  // Takes the number after the slash: "(4/4)" gives 4.
  const size = Number((await group.innerText()).match(/\/(\d+)\)/)![1])
  await group.getByRole('checkbox').tap()
  await app.button('OK').tap()
  await app.dialog.getByRole('button', { name: 'Confirm modification' }).tap()
  await expect(app.front).toContainText('Changes left this year: 2')
  await app.back()
  await app.back()
  // With 12 devices and a group of 4 taken out, "8 / 12" is expected.
  await expect(account).toContainText(`${all! - size} / ${all}`)
})

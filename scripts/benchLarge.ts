/*
 * Signs in on the emulated phone, walks through the app and times one tap or one move to another
 * page at a time. Control runs from `largeProject` to its inner `step`, which slows the processor
 * just for the measurement, and on to `watched`, whose function runs inside the page and reports
 * one `Step`. What lies between the steps brings the app to the next screen at full speed,
 * untimed. The steps share one signed-in page and start from the screen that the one before left
 * behind, so their order matters.
 */
import { enter, FRONT, type Phone } from './benchPhone'

/** Measures the taps that deal with all units at once, in a project with 10,000 of them, on a slow phone and line. */

interface Step {
  what: string
  /** ms until the screen shows anything new */
  sign: number
  /** ms until it shows what was asked for */
  result: number
  /** the longest time during which the page was blocked, in ms; 0 if always under 50 */
  still: number
}

/** The first element with this text. */
type Part = readonly [selector: string, text?: string]
/**
 * Keeps the search to the frame in front: `inFront('.plan')` looks for `.frame.front .plan`, so a
 * like element in another frame does not count.
 */
const inFront = (selector: string, text?: string): Part => [`${FRONT} ${selector}`, text]
const button = (text: string) => inFront('button', text)
/**
 * Dialogs are looked for in the whole document, not only in the front frame; without a text the
 * first button of a dialog will do.
 */
const answer = (text?: string): Part => ['[role=dialog] button', text]

/** Taps something, opens an address or goes back, and watches the screen until it shows a part and has come to rest. */
const watched = ({ page }: Phone, what: string, does: Part | string, until: Part): Promise<Step> =>
  page.evaluate(
    async ([what, does, until]) => {
      // Runs in the page, so it sees only what is handed over as arguments. The text may be any
      // piece of the element's text, but upper and lower case must agree.
      const find = ([selector, text = '']: Part) =>
        [...document.querySelectorAll<HTMLElement>(selector)].find((one) => one.textContent.includes(text))
      // Looked up before the clock starts, so that the search does not count as part of the
      // answer.
      const target = typeof does === 'string' ? undefined : find(does)
      if (typeof does !== 'string' && !target) throw new Error(`${what}: not on the page: ${does.join(' ')}`)
      let [sign, still] = [0, 0]
      // Keeps the longest task, not the sum: tasks of 80, 200 and 120 ms give 200.
      const stops = new PerformanceObserver((list) => {
        for (const { duration } of list.getEntries()) still = Math.max(still, duration)
      })
      // Takes only the first change, then waits for the next frame and a timer after it, so `sign`
      // is the time when that change had been painted and not when the script made it.
      const changes = new MutationObserver(() => {
        changes.disconnect()
        requestAnimationFrame(() => setTimeout(() => (sign = performance.now())))
      })
      stops.observe({ type: 'longtask' })
      // Both observers must be running before the tap, or a change made within the click itself
      // would be missed. Attributes count too, so a mere change of class is a sign.
      changes.observe(document.body, { subtree: true, childList: true, characterData: true, attributes: true })

      const start = performance.now()
      if (target) target.click()
      else if (does === 'back') history.back()
      else location.hash = `#/${does as string}`
      // Looks once per frame, and only after one has been drawn, so the result includes painting;
      // gives up after 30 seconds.
      do await new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
      while (!find(until) && performance.now() - start < 30_000)
      if (!find(until)) throw new Error(`${what}: never seen: ${until.join(' ')}`)
      // Taken before the rest below, whose two seconds must not count.
      const result = performance.now() - start
      // `still` and `sign` go on being updated meanwhile: work that follows the wanted part can
      // still block the page and belongs to the step.
      await new Promise((done) => setTimeout(done, 2000))
      stops.disconnect()
      // `sign` was read from the page's clock: with a start at 5000 and a sign at 5120 the step
      // reports 120.
      return { what, sign: sign - start, result, still }
    },
    [what, does, until] as const,
  )

/**
 * Gives the steps in the order they ran. A part that is missing or never appears rejects the whole
 * run, without the steps measured so far.
 */
export async function largeProject(phone: Phone, url: string): Promise<Step[]> {
  const steps: Step[] = []
  const { page, devtools, slow } = phone
  const front = page.locator(FRONT)
  const sheet = page.locator('.sheet')
  const dialog = page.locator('[role=dialog]')
  await enter(phone, url, 'ines')
  // Throughput is in bytes per second, so 1e6 makes 8 Mbit/s; latency is in ms. Set after signing
  // in, which therefore runs on the unlimited line.
  const line = { offline: false, latency: 40, downloadThroughput: 1e6, uploadThroughput: 1e6 } // 8 Mbit/s
  await devtools.send('Network.emulateNetworkConditions', line)
  // `enter` ends with the processor slowed, so full speed has to be set again here.
  await slow(1)

  /** runs at full speed up to the step, which alone is slowed */
  async function step(what: string, does: Part | string, until: Part) {
    await page.waitForTimeout(600)
    await slow()
    steps.push(await watched(phone, what, does, until))
    await slow(1)
  }
  // Moves to a page without measuring, and returns only when the front frame carries exactly this
  // route and has had two seconds to settle.
  async function go(route: string) {
    await page.waitForTimeout(1000) // a dialog that has just closed takes its own step back first
    await page.evaluate((hash) => void (location.hash = hash), `#/${route}`)
    await page.locator(`${FRONT}[data-page="${route}"]`).waitFor()
    await page.waitForTimeout(2000)
  }

  await go('pages/zef-device-batch/index')
  const allChosen = inFront('.select-all .tick.on')
  await step('all chosen', inFront('.select-all'), allChosen)
  // Only opens the question. It is then cancelled, so the units stay chosen for the next two
  // steps.
  await step('the question before they are switched', button('OFF'), answer('Switch off'))
  await dialog.getByRole('button', { name: 'Cancel' }).tap()
  await step('the page that commands them', button('Control'), inFront('[data-command]'))
  await step('back to the choice', 'back', allChosen)
  // Opens the same question again untimed, because the step after it measures the confirmation
  // alone.
  await front.getByRole('button', { name: 'OFF', exact: true }).tap()
  await dialog.getByRole('button', { name: 'Switch off' }).waitFor()
  await step('all switched off, and the log', answer('Switch off'), inFront('[data-task]'))
  await page.waitForTimeout(4000)
  await step('what became of each', inFront('[data-task]'), inFront('[data-nid]'))

  // Fills in a daily schedule that ends next year, which gives the month and year views below many
  // days to show, and stops just before `Next step`.
  async function newSchedule(name: string) {
    await go('pages/zef-schedule/index')
    await front.getByRole('button', { name: 'New schedule' }).tap()
    await front.getByRole('textbox').fill(name)
    await front.getByRole('button', { name: /^Select date:/ }).tap()
    await sheet.getByRole('radio', { name: /^End date/ }).tap()
    await sheet.getByRole('spinbutton').first().press('ArrowUp') // next year
    await sheet.getByRole('button', { name: 'OK' }).tap()
    await front.getByRole('button', { name: /^Repeat:/ }).tap()
    await sheet.getByRole('radio', { name: 'Every day' }).tap()
    await sheet.getByRole('button', { name: 'OK' }).tap()
    await page.waitForTimeout(1000)
  }
  await newSchedule('All halls')
  await step('schedule: the units', button('Next step'), inFront('.all'))
  await step('schedule: all of them', inFront('.all'), inFront('.all .tick.on'))
  await step('schedule: its commands', button('Next step'), button('Add device commands'))
  await step('schedule: a command', button('Add device commands'), button('Save the command'))
  await step('schedule: the command kept', button('Save the command'), inFront('.command'))
  await step('schedule: saved', button('Done'), answer('View Details'))
  await step('schedule: as it was saved', answer('View Details'), inFront('section .head'))
  await step('schedule: where its units are', inFront('section .head'), inFront('.node'))
  // Same units and days as the first schedule, so that saving it meets the first one. The way
  // there was timed above and is only repeated here.
  await newSchedule('All halls too')
  await front.getByRole('button', { name: 'Next step' }).tap()
  await front.locator('.all').tap()
  await front.getByRole('button', { name: 'Next step' }).tap()
  await front.getByRole('button', { name: 'Add device commands' }).tap()
  await page.waitForTimeout(1000)
  await front.getByRole('button', { name: 'Save the command' }).tap()
  await step('schedule: another one in its way', button('Done'), answer())
  await dialog.getByRole('button').last().tap()

  const plan = inFront('.plan')
  // Leaves the schedules first: setting the address that is already open would change nothing to
  // measure.
  await go('pages/user/index')
  await step('schedules of a day', 'pages/zef-schedule/index', plan)
  await step('schedules of a month', inFront('[role=tab][aria-label=Month]'), plan)
  await step('schedules of a year', inFront('[role=tab][aria-label=Year]'), plan)
  await step('schedules of the next year', inFront('.now button:last-child'), plan)
  await step('one of them', inFront('.plan .name'), inFront('section .head'))
  await step('back to the schedules', 'back', plan)

  await step('the log', 'pages/reports/report-list/index', inFront('[data-task]'))
  await step('one of its commands', inFront('[data-task]'), inFront('[data-nid]'))
  await step('back to the log', 'back', inFront('[data-task]'))
  await step('the groups', 'pages/zef-group/index', inFront('.node'))

  await go('pages/shortcuts/index')
  await front.getByRole('button', { name: 'Shortcuts' }).tap()
  await front.getByPlaceholder('Please enter a name').fill('All halls')
  await page.waitForTimeout(1500)
  await step('shortcut: the units', button('Next step'), inFront('.all'))
  await step('shortcut: all of them', inFront('.all'), inFront('.all .tick.on'))
  await step('shortcut: looked through', button('View all'), inFront('.node'))
  await step('shortcut: back to the units', 'back', inFront('.all .tick.on'))
  await step('shortcut: its command', button('Next step'), inFront('[data-command]'))
  // This button is looked for in the whole document, and its small "d" matters: the one after
  // saving a schedule reads `View Details`.
  await step('shortcut: saved', button('Done'), ['button', 'View details'])
  await step('shortcut: as it was saved', ['button', 'View details'], inFront('[data-units]'))

  await go('pages/zef-device/index')
  // Scrolls to the last entry 30 times, with 300 ms each time for more to be added below it.
  for (let i = 0; i < 30; i++) {
    await front.locator('article').last().scrollIntoViewIfNeeded()
    await page.waitForTimeout(300)
  }
  await step('a unit far down in the list', inFront('article'), inFront('[data-command]'))
  await step('back to a list that had grown long', 'back', inFront('article'))
  return steps
}

/**
 * `npm run bench`: loads the built app in a real browser as a mid-range phone would (390 x 844, processor slowed 4
 * times) and prints what it costs. A report, not a test. Times are medians; nothing else should run meanwhile.
 */
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { CDPSession, Page } from '@playwright/test'
import { build } from 'vite'
import { startCloud } from '../cloud/main'
import { largeProject } from './benchLarge'
import {
  afterAnswer,
  changeTo,
  drawn,
  enter,
  FIGURES,
  FORM,
  FRONT,
  median,
  newPhone,
  percentile95,
  signIn,
  startBrowser,
} from './benchPhone'
import { buildInto } from './build.mjs'

/**
 * Sample size for both kinds of start. The page changes have loops of their own and don't use it.
 */
const RUNS = 5
/** the tabs of each account */
const TABS: Record<string, readonly string[]> = {
  marta: ['pages/zef/index', 'pages/zef-device/index', 'pages/zef-energy-main/index', 'pages/user/index'],
  otto: ['pages/heatPump/index', 'pages/heatPump-device/index', 'pages/user/index'],
  hanna: ['pages/water/index', 'pages/water-fault/index', 'pages/user/index'],
  piet: ['pages/air-compressor/index', 'pages/fault/index', 'pages/user/index'],
  chenyu: ['pages/zef/index', 'pages/zir-device/index', 'pages/user/index'],
  lena: ['pages/lift/index', 'pages/lift/device', 'pages/user/index'],
  frida: ['pages/fcu/home/index', 'pages/fcu/device/index', 'pages/user/index'],
}
/**
 * Pages that open above marta's home. A query belongs to the address and goes to `changeTo` with
 * it.
 */
const PAGES = [
  'pages/zef-single-control/index?nid=n1001-2',
  'pages/zef-device-batch/index',
  'pages/zef-search-history/index',
  'pages/zef-event/index',
  'pages/zef-event/history-fault',
  'pages/zef-schedule/index',
  'pages/zef-schedule-detail/index',
  'pages/zef-group/index',
  'pages/zef-energy/index',
  'pages/shortcuts/index',
  'pages/shortcuts-detail/create/index?mode=add',
  'pages/remote-control/index',
  'pages/reports/report-list/index',
  'pages/project-list/index',
  'pages/permission/index',
  'pages/manage-role/index',
  'pages/messageNotification/index',
  'pages/user/setting/index',
  'pages/user/account/index',
  'pages/help/index',
]

/**
 * Relative to where npm runs. Vite resolves a relative `outDir` against `root`, here
 * `scripts/bare`, so the build below joins this with the working directory. As that lies outside
 * `root`, Vite empties it only because `emptyOutDir` says so.
 */
const folder = 'dist/en'
mkdirSync('dist', { recursive: true })
buildInto(folder)
// a page with one field, made with the same framework: what the sign-in page takes beyond it is the app's own cost
await build({
  configFile: false,
  root: 'scripts/bare',
  base: '/bare/',
  logLevel: 'warn',
  define: { __VUE_OPTIONS_API__: 'false', __VUE_PROD_DEVTOOLS__: 'false' },
  build: { outDir: join(process.cwd(), folder, 'bare'), emptyOutDir: true },
})
/**
 * Port 0 lets the system choose a free one, so addresses have to be built from `cloud.url`. The
 * bare page lies inside `folder` and thus comes from the same server as the app.
 */
const cloud = await startCloud({ port: 0, dist: folder, lang: 'en', quiet: true })
const browser = await startBrowser()

/**
 * Rows wait here until the very end, so that the first column can be as wide as its longest text.
 */
const lines: [what: string, value: string, aim: string][] = []
const say = (what: string, value: string, aim = '') => void lines.push([what, value, aim])
const ms = (value: number) => `${value.toFixed(0)} ms`

/** the longest and the mean time between two frames while something moves */
async function frames(page: Page, move: () => Promise<unknown>): Promise<string> {
  // This call returns at once while `tick` goes on asking for frames in the page. Variables don't
  // outlive an `evaluate`, so the times and the stop flag are kept on `window`. The flag is set
  // back to false because a second measurement may follow on the same page.
  await page.evaluate(() => {
    const times: number[] = []
    const tick = (now: number) => {
      times.push(now)
      if (!(window as { benchDone?: boolean }).benchDone) requestAnimationFrame(tick)
    }
    Object.assign(window, { benchDone: false, benchTimes: times })
    requestAnimationFrame(tick)
  })
  await move()
  const gaps = await page.evaluate(() => {
    const { benchTimes } = window as unknown as { benchTimes: number[] }
    Object.assign(window, { benchDone: true })
    // `slice(1)` pairs each time with the one before it: frames at 0, 16 and 50 ms give gaps of 16
    // and 34, a mean of 25, so 40 frames/s with 34 ms as the longest. `move` has to last for at
    // least two frames, or there is no gap to average.
    return benchTimes.slice(1).map((time, i) => time - benchTimes[i]!)
  })
  const mean = gaps.reduce((sum, gap) => sum + gap, 0) / gaps.length
  return `${(1000 / mean).toFixed(0)} frames/s, longest ${Math.max(...gaps).toFixed(0)} ms`
}

/**
 * A vertical swipe in 12 equal moves: from 700 to 200 the first move goes to about 658 and the
 * last exactly to 200. The protocol wants an empty list of points when the finger lifts, hence the
 * optional `y`.
 */
async function swipe(devtools: CDPSession, x: number, from: number, to: number) {
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x, y }] })
  await send('touchStart', from)
  for (let i = 1; i <= 12; i++) await send('touchMove', from + ((to - from) * i) / 12)
  await send('touchEnd')
}

/** the first start of the app, and signing in */
async function firstStart() {
  // warms up the browser and the server, which compresses each file once
  const bare = new URL('bare/index.html', cloud.url).href
  const warm = await newPhone(browser)
  for (const url of [bare, cloud.url]) {
    await warm.page.goto(url)
    await drawn(warm.page, FORM)
  }
  await warm.close()

  const [fields, forms, homes]: [number[], number[], number[]] = [[], [], []]
  let [bytes, requests] = [0, 0]
  for (let run = 0; run < RUNS; run++) {
    const other = await newPhone(browser)
    await other.page.goto(bare, { waitUntil: 'commit' })
    fields.push(await drawn(other.page, FORM))
    await other.close()

    const phone = await newPhone(browser)
    // Set back in each run, so the two figures reported are those of the last run, not sums or
    // medians.
    bytes = requests = 0
    const count = ({ encodedDataLength }: { encodedDataLength: number }) => {
      bytes += encodedDataLength
      requests++
    }
    // Listens before the navigation, so that the document itself is counted. The half second after
    // the form is drawn takes in requests that end late, and listening stops before signing in
    // adds its own.
    phone.devtools.on('Network.loadingFinished', count)
    await phone.page.goto(cloud.url, { waitUntil: 'commit' })
    forms.push(await drawn(phone.page, FORM))
    await phone.page.waitForTimeout(500)
    phone.devtools.off('Network.loadingFinished', count)
    const tapped = await signIn(phone, 'marta')
    // Both values must be on the same clock: a tap at 3900 and figures at 4200 make 300 ms.
    homes.push((await drawn(phone.page, FIGURES)) - tapped)
    await phone.close()
  }
  const times = median(forms) / median(fields)
  say('sign-in page usable', `${ms(median(forms))}, ${times.toFixed(1)} times a page with one field`, '2.5 times')
  say('over the wire', `${(bytes / 1000).toFixed(0)} kB`, '90 kB')
  say('requests', String(requests), '12')
  say('home usable after signing in', ms(median(homes)), '500 ms')
}

async function laterStart() {
  const phone = await newPhone(browser)
  await enter(phone, cloud.url, 'marta')
  const homes: number[] = []
  for (let run = 0; run < RUNS; run++) {
    // Leaves the app, so that the next `goto` has to start it from nothing. The phone stays the
    // same, and with it the sign-in.
    await phone.page.goto('about:blank')
    await phone.page.goto(cloud.url, { waitUntil: 'commit' })
    homes.push(await drawn(phone.page, FIGURES))
    await phone.page.waitForTimeout(1000)
  }
  say('home usable, started again', ms(median(homes)), '350 ms')
  await phone.close()
}

/** measures pages that were opened before: the first time depends on the network */
async function pageChanges() {
  const phone = await newPhone(browser)
  const times: [ms: number, where: string][] = []
  for (const [who, tabs] of Object.entries(TABS)) {
    await enter(phone, cloud.url, who)
    // The first pass only opens the tabs, the other two are counted. Four tabs are taken in the
    // order 1, 2, 3, 0: a pass ends on the first tab, so the next one again begins with a real
    // change.
    for (const counts of [false, true, true])
      for (const tab of [...tabs.keys()].slice(1).concat(0)) {
        const took = await changeTo(phone, tabs[tab]!, tab)
        if (counts) times.push([took, tabs[tab]!])
        await phone.page.waitForTimeout(counts ? 400 : 800)
      }
  }
  await enter(phone, cloud.url, 'marta')
  // Only the way there is timed. Going back afterwards keeps pages from piling up and lets the
  // next visit begin from the same place.
  const visit = async (route: string, rest: number) => {
    const took = await changeTo(phone, route)
    await phone.page.waitForTimeout(rest)
    await phone.page.goBack()
    await phone.page.waitForTimeout(300)
    return took
  }
  for (const route of PAGES) {
    // Result dropped on purpose: this visit fetches the page's code, and the next one is measured.
    await visit(route, 800)
    times.push([await visit(route, 400), route])
  }
  const [slowest] = times.sort(([a], [b]) => b - a)
  say(
    `${times.length} page changes, 95 of 100 within`,
    `${ms(percentile95(times.map(([took]) => took)))}, longest ${ms(slowest![0])} (${slowest![1]})`,
    '50 ms',
  )

  await phone.slow(1)
  // Counts the way back as a change too, so 40 changes are 20 visits. The first walk thus opens
  // each of `PAGES` once, and what they load for good is already in `before`. The 200 changes that
  // follow go round the list five times; growth then comes from repetition.
  const walk = async (changes: number) => {
    for (let i = 0; i < changes / 2; i++) {
      await changeTo(phone, PAGES[i % PAGES.length]!)
      await phone.page.waitForTimeout(150)
      await phone.page.goBack()
      await phone.page.waitForTimeout(250)
    }
    return phone.heap()
  }
  const before = await walk(PAGES.length * 2)
  const after = await walk(200)
  say('heap after 200 more page changes', `${after.toFixed(1)} MB, before ${before.toFixed(1)} MB`, '12 MB, no more')
  await phone.close()
}

async function tenThousandUnits() {
  const phone = await newPhone(browser)
  await enter(phone, cloud.url, 'ines')
  await phone.page.evaluate(() => void (location.hash = '#/pages/zef-device-batch/index'))
  // `nth` counts from 0 and `nth-of-type` from 1: both mean the second tab, which is awaited here
  // and tapped below.
  await phone.page.locator(`${FRONT} [role=tab]`).nth(1).waitFor()
  await phone.page.waitForTimeout(1500)
  say('10,000 units filtered and counted', ms(await afterAnswer(phone, '[role=tab]:nth-of-type(2)')), '100 ms')
  await phone.close()

  const other = await newPhone(browser)
  for (const { what, sign, result, still } of await largeProject(other, cloud.url))
    say(
      `10,000 units: ${what}`,
      `${ms(sign)}, ${ms(result)}, ${still ? ms(still) : 'none'}`,
      'a sign 300 ms, the result 2,000 ms, no stop over 100 ms',
    )
  await other.close()
}

async function parts() {
  const { page, devtools, close } = await newPhone(browser)
  await page.goto(cloud.url)
  // The form shows that the app is running; only then can a new hash change its page.
  await drawn(page, FORM)
  const show = (address: string) => page.evaluate((hash) => void (location.hash = hash), address)
  await show('#/pages/test/index')
  const front = page.locator(FRONT)
  await front.getByRole('tab', { name: 'Lists' }).tap()
  await front.locator('article').first().waitFor()
  for (let i = 0; i < 3; i++) await swipe(devtools, 200, 700, 200)
  say(
    'list of 10,000 rows',
    await frames(page, async () => {
      for (let i = 0; i < 6; i++) await swipe(devtools, 200, 750, 150)
    }),
    '60 frames/s',
  )
  say('elements in its document', String(await page.evaluate(() => document.querySelectorAll('.frame.front *').length)))

  /** ms from a tap until the screen shows its effect */
  const tap = (selector: string) =>
    page.evaluate(async (selector) => {
      // The clock runs inside the page, so the way between this script and the browser isn't
      // measured.
      const start = performance.now()
      document.querySelector<HTMLElement>(selector)!.click()
      // A frame callback runs before its frame is painted. The timer set inside it comes after, so
      // layout and painting count as well.
      await new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
      return Math.round(performance.now() - start)
    }, selector)

  await front.getByRole('tab', { name: 'Group' }).tap()
  await front.locator('.node').first().waitFor()
  say('tick a tree of 10,000 devices', `${await tap('.frame.front .node .tick')} ms`, '50 ms for 5,000')

  await front.getByRole('tab', { name: 'Pickers' }).tap()
  // The fourth button on this tab. Another one placed before it would shift the number.
  await front.getByRole('button').nth(3).tap()
  const wheel = page.locator('.wheel').first()
  await wheel.waitFor()
  const box = (await wheel.boundingBox())!
  say(
    'a wheel that turns',
    await frames(page, async () => {
      // Stays within the wheel: with its top at 500 and a height of 200, the finger goes from 660
      // up to 510.
      for (let i = 0; i < 4; i++) await swipe(devtools, box.x + box.width / 2, box.y + box.height * 0.8, box.y + 10)
    }),
    'no frame over 20 ms',
  )
  await page.keyboard.press('Escape')

  await close()
}

// One after the other, as parallel measurements would slow each other down. If one fails, the rows
// gathered so far are still printed before the error ends the script.
try {
  await firstStart()
  await laterStart()
  await pageChanges()
  await tenThousandUnits()
  await parts()
} finally {
  await browser.close()
  await cloud.close()
  const width = Math.max(...lines.map(([what]) => what.length))
  for (const [what, value, aim] of lines) console.log(`${what.padEnd(width)}  ${value}${aim && `  (aim: ${aim})`}`)
}

/**
 * `npm run bench`: loads the built app in a real browser as a mid-range phone would (390 x 844, processor slowed
 * 4 times) and prints what it costs. A report, not a test.
 */
import { mkdirSync } from 'node:fs'
import { chromium, type CDPSession, type Page } from '@playwright/test'
import { startCloud } from '../cloud/main'
import { PASSWORD } from '../cloud/seed'
import { buildInto } from './build.mjs'
import { findChromium } from './chromium.mjs'

const SLOWER = 4
const folder = 'dist/en'
mkdirSync('dist', { recursive: true })
buildInto(folder)
const cloud = await startCloud({ port: 0, dist: folder, lang: 'en', quiet: true })
const browser = await chromium.launch({
  executablePath: findChromium(),
  args: ['--disable-quic', '--disable-component-update', '--disable-sync', '--disable-background-networking'],
})

const lines: [what: string, value: string, aim: string][] = []
const say = (what: string, value: string, aim = '') => void lines.push([what, value, aim])

async function phone(): Promise<[Page, CDPSession]> {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'en-US',
  })
  // the compiler names functions with a helper that the page does not have
  await context.addInitScript('window.__name = (fn) => fn')
  // looked for from inside: the tool's own way of waiting costs a slowed processor hundreds of milliseconds
  await context.addInitScript(() => {
    const seen = (Object.assign(window, { seen: {} }) as unknown as { seen: Record<string, number> }).seen
    const look = () => {
      for (const part of ['.frame input', '.frame[data-page="pages/zef/index"] .fig'])
        if (!seen[part] && document.querySelector(part)) seen[part] = performance.now()
      requestAnimationFrame(look)
    }
    requestAnimationFrame(look)
  })
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER })
  await devtools.send('Network.enable')
  await devtools.send('Performance.enable')
  return [page, devtools]
}

/** milliseconds from the start of the page until a frame with this part was drawn */
async function drawn(page: Page, part: '.frame input' | '.frame[data-page="pages/zef/index"] .fig') {
  for (;;) {
    await page.waitForTimeout(500)
    const at = await page.evaluate((part) => (window as unknown as { seen: Record<string, number> }).seen[part], part)
    if (at) return Math.round(at)
  }
}

/** the longest and the mean time between two frames while something moves */
async function frames(page: Page, move: () => Promise<unknown>): Promise<string> {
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
    return benchTimes.slice(1).map((time, i) => time - benchTimes[i]!)
  })
  const mean = gaps.reduce((sum, gap) => sum + gap, 0) / gaps.length
  return `${(1000 / mean).toFixed(0)} frames/s, longest ${Math.max(...gaps).toFixed(0)} ms`
}

async function swipe(devtools: CDPSession, x: number, from: number, to: number) {
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x, y }] })
  await send('touchStart', from)
  for (let i = 1; i <= 12; i++) await send('touchMove', from + ((to - from) * i) / 12)
  await send('touchEnd')
}

try {
  // a host has its files packed and its browser running
  const [warm] = await phone()
  await warm.goto(cloud.url)
  await drawn(warm, '.frame input')
  await warm.context().close()

  const [page, devtools] = await phone()
  let bytes = 0
  let requests = 0
  devtools.on('Network.loadingFinished', ({ encodedDataLength }) => {
    bytes += encodedDataLength
    requests++
  })
  await page.goto(cloud.url, { waitUntil: 'commit' })
  say('sign-in page usable', `${await drawn(page, '.frame input')} ms`, '600 ms')
  await page.waitForTimeout(500)
  say('over the wire', `${(bytes / 1000).toFixed(0)} kB`, '150 kB')
  say('requests', String(requests), '20')

  const show = (address: string) => page.evaluate((hash) => void (location.hash = hash), address)
  await show('#/pages/test/index')
  const front = page.locator('.frame:not([inert])')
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
  say(
    'elements in its document',
    String(await page.evaluate(() => document.querySelectorAll('.frame:not([inert]) *').length)),
  )

  /** from a tap until the screen shows what it did */
  const tap = (selector: string) =>
    page.evaluate(async (selector) => {
      const start = performance.now()
      document.querySelector<HTMLElement>(selector)!.click()
      await new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
      return Math.round(performance.now() - start)
    }, selector)

  await front.getByRole('tab', { name: 'Group' }).tap()
  await front.locator('.node').first().waitFor()
  say('tick a tree of 10,000 devices', `${await tap('.frame:not([inert]) .node .tick')} ms`, '50 ms for 5,000')

  await front.getByRole('tab', { name: 'Pickers' }).tap()
  await front.getByRole('button').nth(3).tap()
  const wheel = page.locator('.wheel').first()
  await wheel.waitFor()
  const box = (await wheel.boundingBox())!
  say(
    'a wheel that turns',
    await frames(page, async () => {
      for (let i = 0; i < 4; i++) await swipe(devtools, box.x + box.width / 2, box.y + box.height * 0.8, box.y + 10)
    }),
    'no frame over 20 ms',
  )
  await page.keyboard.press('Escape')

  await show('#/pages/demo/index')
  await show('#/pages/test/index?again=1')
  await front.getByRole('tab', { name: 'Pages' }).tap()
  say('tap to next page', `${await tap('.frame:not([inert]) .icon-btn')} ms`, '100 ms')

  await devtools.send('HeapProfiler.collectGarbage')
  const { metrics } = await devtools.send('Performance.getMetrics')
  const heap = metrics.find(({ name }) => name === 'JSHeapUsedSize')?.value ?? 0
  say('heap', `${(heap / 1e6).toFixed(1)} MB`, '10 MB')

  // a signed-in start
  await page.context().clearCookies()
  await page.goto('about:blank')
  await page.goto(cloud.url)
  await front.locator('input').first().fill('marta@velacor.example')
  await front.locator('input').nth(1).fill(PASSWORD)
  await front.getByRole('checkbox').tap()
  await front.getByRole('button', { name: 'Login', exact: true }).tap()
  const home = page.locator('.frame[data-page="pages/zef/index"] .fig').first()
  await home.waitFor()
  await page.goto('about:blank')
  await page.goto(cloud.url, { waitUntil: 'commit' })
  say('home usable, signed in', `${await drawn(page, '.frame[data-page="pages/zef/index"] .fig')} ms`, '700 ms')
} finally {
  await browser.close()
  await cloud.close()
}

const width = Math.max(...lines.map(([what]) => what.length))
for (const [what, value, aim] of lines) console.log(`${what.padEnd(width)}  ${value}${aim && `  (aim: ${aim})`}`)

/**
 * `npm run bench`: loads the built app in a real browser as a mid-range phone would (390 x 844, processor slowed
 * 4 times) and prints what it costs. A report, not a test.
 */
import { mkdirSync } from 'node:fs'
import { chromium, type CDPSession, type Page } from '@playwright/test'
import { startCloud } from '../cloud/main'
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
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER })
  await devtools.send('Network.enable')
  await devtools.send('Performance.enable')
  return [page, devtools]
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
  const [page, devtools] = await phone()
  let bytes = 0
  let requests = 0
  devtools.on('Network.loadingFinished', ({ encodedDataLength }) => {
    bytes += encodedDataLength
    requests++
  })
  const began = Date.now()
  await page.goto(cloud.url, { waitUntil: 'commit' })
  await page.locator('.frame input').first().waitFor()
  const usable = Date.now() - began
  say('sign-in page usable', `${usable} ms`, '600 ms')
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
  say('elements in its document', String(await page.evaluate(() => document.querySelectorAll('.frame:not([inert]) *').length)))

  const tapped = await page.evaluate(async () => {
    const start = performance.now()
    document.querySelector<HTMLElement>('.frame:not([inert]) .search')!.click()
    await new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
    return performance.now() - start
  })
  say('tap to next page', `${tapped.toFixed(0)} ms`, '100 ms')

  await devtools.send('HeapProfiler.collectGarbage')
  const { metrics } = await devtools.send('Performance.getMetrics')
  const heap = metrics.find(({ name }) => name === 'JSHeapUsedSize')?.value ?? 0
  say('heap', `${(heap / 1e6).toFixed(1)} MB`, '10 MB')
} finally {
  await browser.close()
  await cloud.close()
}

const width = Math.max(...lines.map(([what]) => what.length))
for (const [what, value, aim] of lines) console.log(`${what.padEnd(width)}  ${value}${aim && `  (aim: ${aim})`}`)

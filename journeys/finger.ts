import type { Locator, Page } from '@playwright/test'

/** The app takes a second tap within these ms and px for a bounce, if something else lies there by then. */
const SOON = 400
const NEAR = 30

declare global {
  interface Window {
    lastClick?: MouseEvent
  }
}

/** Taps come as from a person, who needs longer than a double tap takes to find the next button in the same place. */
export async function tapLikePeople(page: Page) {
  await page.addInitScript(() => addEventListener('click', (event) => void (window.lastClick = event), true))
  const locators = Object.getPrototypeOf(page.locator('body')) as Locator & { taps?: Locator['tap'] }
  if (locators.taps) return
  const tap = (locators.taps = locators.tap)
  const last = new WeakMap<Page, number>()
  locators.tap = async function (this: Locator, options) {
    const on = this.page()
    if (performance.now() - (last.get(on) ?? -SOON) < SOON) {
      await tap.call(this, { ...options, trial: true }) // waits until it has come to rest
      const early = await this.evaluate(
        (element, [soon, near]) => {
          const { x, y, width, height } = element.getBoundingClientRect()
          const { timeStamp = -soon, clientX = 0, clientY = 0 } = window.lastClick ?? {}
          const far = Math.hypot(x + width / 2 - clientX, y + height / 2 - clientY) > near
          return far ? 0 : timeStamp + soon - performance.now()
        },
        [SOON, NEAR] as const,
        { timeout: options?.timeout },
      )
      if (early > 0) await on.waitForTimeout(early)
    }
    await tap.call(this, options)
    last.set(on, performance.now())
  }
}

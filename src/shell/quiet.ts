/** Runs a task that nobody waits for once the phone is idle, so that it does not delay what the user sees. */
export function whenQuiet(task: () => unknown) {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(() => void task(), { timeout: 1000 })
  else setTimeout(() => void task(), 300)
}

/** Ends when the latest change is on the screen. In the background nothing is drawn: there it ends after 100 ms. */
export const painted = () =>
  new Promise<void>((done) => {
    if (typeof requestAnimationFrame !== 'function') return done()
    requestAnimationFrame(() => setTimeout(done))
    setTimeout(done, 100)
  })

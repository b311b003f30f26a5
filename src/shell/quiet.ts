/**
 * Does what nobody waits for once the phone has drawn what they do wait for. Calls, pictures and the browser's history
 * cost a slow phone milliseconds each.
 */
export function whenQuiet(task: () => unknown) {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(() => void task(), { timeout: 1000 })
  else setTimeout(() => void task(), 300)
}

/** After the phone has drawn what has just changed. A hidden page is not drawn: nobody waits for it any longer either. */
export const painted = () =>
  new Promise<void>((done) => {
    if (typeof requestAnimationFrame !== 'function') return done()
    requestAnimationFrame(() => setTimeout(done))
    setTimeout(done, 100)
  })

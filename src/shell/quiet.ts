/**
 * Does what nobody waits for once the phone has drawn what they do wait for. Calls, pictures and the browser's history
 * cost a slow phone milliseconds each.
 */
export function whenQuiet(task: () => unknown) {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(() => void task(), { timeout: 1000 })
  else setTimeout(() => void task(), 300)
}

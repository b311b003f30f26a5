/** Ends when one of them ends. Phones of three years ago have no `AbortSignal.any`. */
export function anySignal(...signals: readonly AbortSignal[]): AbortSignal {
  const any = new AbortController()
  for (const one of signals) {
    if (one.aborted) any.abort(one.reason)
    else one.addEventListener('abort', () => any.abort(one.reason), { signal: any.signal })
  }
  return any.signal
}

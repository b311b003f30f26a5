import { watch } from 'vue'
import { depth, goBack, layers } from './layers'
import { painted } from './quiet'
import { isRoute } from '@/config/pages'
import { addressOf, go, homeBeneath, marked, parseAddress, shell } from './stack'

/**
 * What the browser's history should hold: one entry for each open page and each sheet or dialog above it. So the
 * address is that of the page in front, and the browser's back key works like the phone's.
 */
const wanted = () => [
  ...[homeBeneath() ?? [], shell.stack].flat().map((page) => `#${addressOf(page)}`),
  ...layers.map(() => `#${addressOf(shell.stack[shell.stack.length - 1]!)}`),
]

interface Mark {
  depth: number
}
const markOf = (state: unknown) => (state as Mark | null)?.depth

export function followAddress() {
  let first = markOf(history.state) ?? 0 // depth of our first entry: after a reload older ones lie before it
  let entries = [location.hash]
  let expected: (() => void) | undefined
  let settling = false
  /** Seen in the document: whoever acts for a user and is quicker than people, as journeys are, waits for the end. */
  const lag = (is: boolean) => document.documentElement.toggleAttribute('data-history-lags', is)

  /** Moves in the history. False if it ended up further back: somebody pressed the back key at the same moment. */
  const moved = (steps: number, to: number) =>
    new Promise<void>((resolve) => {
      const timer = setTimeout(resolve, 500) // a browser may refuse to move
      expected = () => {
        clearTimeout(timer)
        resolve()
      }
      // pages in a frame add steps of their own, which only the browser knows; iPhones of three years ago count them
      const { navigation } = window as { navigation?: Navigation }
      const key = navigation?.entries()[navigation.currentEntry!.index + steps]?.key
      if (key) navigation!.traverseTo(key).finished?.catch(() => undefined)
      else history.go(steps)
    }).then(() => {
      expected = undefined
      return (markOf(history.state) ?? to) >= to
    })

  async function settle() {
    if (settling || !shell.stack.length) return
    settling = true
    for (;;) {
      const want = wanted()
      let same = 0
      while (same < want.length && same < entries.length && want[same] === entries[same]) same++
      if (same === want.length && same === entries.length) break
      const target = Math.min(same, want.length - 1)
      if (entries.length - 1 > target) {
        const exactly = await moved(target + 1 - entries.length, first + target)
        entries = entries.slice(0, target + 1)
        if (!exactly) {
          entries.length = Math.max(1, (markOf(history.state) ?? first) - first + 1)
          await goBack()
        }
        continue // the stack may have changed meanwhile
      }
      if (target < entries.length) history.replaceState({ depth: first + target }, '', want[target])
      else history.pushState({ depth: first + target }, '', want[target])
      entries[target] = want[target]!
    }
    settling = false
    lag(false)
  }

  addEventListener('popstate', (event) => {
    if (expected) return expected()
    const at = markOf(event.state)
    if (at === undefined || at - first >= entries.length) {
      // an address typed into the running app, or the browser's forward key
      if (at === undefined) history.replaceState({ depth: first + entries.length }, '')
      entries.push(location.hash)
      // the same address: the forward key leads to a sheet that was closed, which stays closed
      const { route } = parseAddress(location.hash)
      if (location.hash !== wanted().at(-1) && !(isRoute(route) && marked(route, 'A'))) go(location.hash)
      return void settle()
    }
    if (at < first) {
      // an entry from before a reload: going back from the first page leaves the app
      first = at
      entries = [location.hash]
      history.go(-at - 1)
      return void settle()
    }
    entries = entries.slice(0, at - first + 1)
    lag(true)
    void goBack().then(settle)
  })

  // after the page is drawn: changing the history costs a slow phone some frames
  const follow = () => {
    lag(true)
    void painted().then(() => setTimeout(settle))
  }
  watch(() => [wanted().join(), depth()], follow, { flush: 'post', immediate: true })
}

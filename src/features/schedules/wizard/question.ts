import { appEvent, handover } from '@/shell/events'

let askers = 0

/** What one page asks another page for. Only the page that asked hears the answer, however many of its sort are open. */
export function question<Ask, Answer>(key: string) {
  const asked = handover<{ asker: number; ask: Ask }>(key)
  const answered = appEvent<{ asker: number; answer: Answer }>()
  return {
    /** for the page that asks, before it opens the other */
    useAsk(heard: (answer: Answer) => void) {
      const asker = ++askers
      answered.on((one) => one.asker === asker && heard(one.answer))
      return (ask: Ask) => asked.put({ asker, ask })
    },
    /** for the page that is asked; nothing if it was opened by its address */
    take() {
      const { asker, ask } = asked.take() ?? {}
      return ask && { ask, answer: (answer: Answer) => answered.emit({ asker: asker!, answer }) }
    },
  }
}

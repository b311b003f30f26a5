import type { Judge } from '../moments'
import { sorted, type Meant } from '../reading/meant'

/** Every command that reaches the cloud is what the screen showed to whoever tapped. */
export function asShown(): Judge {
  /** what the taps of the last moments may command */
  let meant: Meant[] = []
  return {
    tapped: (one) => void meant.push(one),
    quiet: () => void (meant = []),
    heard(command) {
      const { nids, controls } = command
      // the newest, since a command that waits carries what is set meanwhile
      const newest = meant.findLast((one) => one.fits(nids, controls))
      if (newest) {
        // the same was meant on another page before: that one comes first, unless its question never came
        const isEarlier = (one: Meant) =>
          one.page !== newest.page && one.text === newest.text && (!newest.asked?.text || !!one.asked?.text)
        const found = meant.find((one) => isEarlier(one) && one.fits(nids, controls)) ?? newest
        meant = meant.filter((one) => one !== found)
        command.meant = found
        return undefined
      }
      const shown = meant.map((one) => one.text).join('\n  ') || 'nothing that was to be sent'
      return `The cloud got\n  ${sorted(controls)} to ${nids.length}: ${nids.join(' ')}\nbut the screen showed\n  ${shown}`
    },
  }
}

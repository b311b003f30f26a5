import { t } from '@/locale'
import type { Judge } from '../moments'

/** names that a text lists before it only counts them */
const LISTED = 4

/** A tick in a tree of groups changes no more units than it names, and no chosen unit drops out without a word. */
export const asNamed = (): Judge => ({
  picked: ({ units, named }) =>
    units > named ? `${units} units were ticked or let go at once, where the screen names ${named}` : undefined,
  dropped: ({ units, said }) =>
    said ? undefined : `${units} chosen units have dropped out, and the page does not say so`,
  questioned({ text, on, waiting, followers }) {
    const standby = t(on ? 'control.startsNow' : 'control.endsStandby', { n: waiting })
    if (waiting && !text.includes(standby)) return `The question does not say that ${waiting} are on standby: ${text}`
    const named = followers.filter((name) => text.includes(name)).length
    const isTold = named === followers.length || (named >= LISTED && text.includes(String(followers.length)))
    return isTold ? undefined : `The question does not name ${followers.join(', ')}, which do the same: ${text}`
  },
})

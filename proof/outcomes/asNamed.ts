import { t } from '@/locale'
import type { Asked, Judge } from '../moments'
import type { Names } from '../reading/names'

/** names that a text lists before it only counts them */
const LISTED = 4

/**
 * A tick in a tree of groups changes no more units than it names, no chosen unit drops out without a word, and none is
 * switched out of sight without its name.
 */
export function asNamed(names: Names): Judge {
  function unnamed(nids: readonly string[], { text, here }: Asked) {
    const away = nids.filter((nid) => !here.has(nid) && !names.of(nid).some((name) => text.includes(name)))
    return away.length ? `${away.join(' ')} are out of sight, and not named in the question: ${text}` : undefined
  }
  return {
    heard: ({ nids, meant }) => (meant?.asked ? unnamed(nids, meant.asked) : undefined),
    ordered: ({ nids, wrong, asked }) =>
      wrong ? `Others than the chosen ones get a name or a place: ${wrong}` : unnamed(nids, asked),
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
  }
}

import { shell, top } from '@/shell/stack'
import type { Building } from '../../cloud/model/machines'
import type { Asked, Command, Judge } from '../moments'
import { near, one, overlay } from '../phone/phone'
import type { Piece } from '../phone/screen'
import { chosen } from './seen'

/** The units that somebody has chosen, as far as one knows who has only seen their taps. */
export interface Chosen {
  /** undefined if the screen does not count them */
  count?: number
  /** ticked by a tap of their own */
  surely: readonly string[]
  /** why a command to these units is not what was chosen */
  wrong(nids: readonly string[]): string | undefined
}

export const just = (nid: string): Chosen => ({
  count: 1,
  surely: [nid],
  wrong: (nids) => (nids.length === 1 && nids[0] === nid ? undefined : 'another unit'),
})

/**
 * Remembers what somebody has ticked on each page, by their taps alone: a search, a filter, or whatever else happens to
 * the list must leave it as it is.
 */
export function ticksOf(building: Building, below: () => ReadonlySet<string>) {
  /** "maybe": "Select All" has met it where it could not be seen */
  type Tick = 'on' | 'maybe'
  const pages = new Map<number, Map<string, Tick>>()
  /** machines that may be left out although they are ticked: something has happened to them */
  const loose = new Set<string>()
  let filling = false
  let asked: Asked & { choice?: Chosen } = { text: '', here: new Set() }
  /** what each sheet or dialog has said at first: people keep it in mind while they write, and answer others above it */
  const questions = new WeakMap<Piece, typeof asked>()

  const here = (id = top()!.id) => {
    if (!pages.has(id)) pages.set(id, new Map())
    return pages.get(id)!
  }
  /** "Select All" has not ended yet */
  const looksUp = () => !!one('.select-all')?.querySelector('.spin')
  /** takes over what the cards in sight show, after a tap that was meant for them */
  function see(nids?: readonly string[]) {
    const { drawn, ticked } = chosen()
    for (const nid of nids ?? drawn)
      if (ticked.includes(nid)) here().set(nid, 'on')
      else if (drawn.includes(nid) && looksUp()) here().set(nid, 'maybe')
      else if (drawn.includes(nid)) here().delete(nid)
  }
  /** once all are looked up, the cards in sight show it */
  function settle() {
    if (!filling || looksUp()) return
    filling = false
    see()
  }
  /** "Select All" or "Deselect all" reaches what comes further down, too; two quick taps may do one or both */
  function reach(does: 'ticks' | 'takes' | 'both', listed: readonly string[], held = here()) {
    for (const nid of listed) if (does === 'both' || (does === 'takes') === held.has(nid)) held.set(nid, 'maybe')
    filling = true
  }

  /** what the list had when somebody last tapped something in it: machines may leave it before they are commanded */
  let lately: readonly string[] = []
  const inList = () => [...chosen().drawn, ...below()]
  /** what the list has, or had before something happened to it */
  const listed = () => new Set([...lately, ...inList(), ...loose])

  return {
    listed,
    /** To be called before a tap on a page, and the function given back after it; without a piece a finger moves over the cards. */
    watch(piece?: Piece): (again: boolean) => void {
      const page = one('.select-all') && top()
      if (page) lately = inList() // the page that commands them knows what was seen here
      const card = piece?.closest('[data-nid]')
      const does = one('.select-all')?.getAttribute('aria-checked') === 'true' ? 'takes' : 'ticks'
      const before = [...below()]
      return (again) => {
        if (!page) return
        const all = piece?.closest('.select-all')
        if (page !== top()) {
          // the second tap has hit something else, or a page has come under the finger: nobody sees what was done before
          if (all || !piece) reach(all ? does : 'both', before, here(page.id))
          if (card) here(page.id).set(card.dataset.nid!, 'maybe')
          return
        }
        if (!piece || again || all) reach(again && all ? 'both' : does, [...before, ...below()])
        if (card || !piece) see(card ? [card.dataset.nid!] : undefined)
        settle()
      }
    },
    /** they have begun anew, or have taken some out of the list of all */
    changed() {
      for (const held of pages.values()) for (const nid of building.units.keys()) held.set(nid, 'maybe')
      filling = true
    },
    /** a new name or place ends their choice on the page that has asked for it, unless its answer gets lost */
    served(nids: readonly string[], lost: boolean) {
      const held = pages.get(shell.stack.findLast(({ id }) => pages.has(id))?.id ?? -1)
      for (const nid of nids)
        if (!lost) held?.delete(nid)
        else if (held?.has(nid)) held.set(nid, 'maybe')
    },
    /** what is chosen on the page in front, or was on the page before it, if the screen counts so many */
    now(count?: number, page = top()!.id): Chosen {
      if (page === top()!.id) settle()
      const held = new Map(pages.get(page))
      const { drawn, ticked } = page === top()!.id ? chosen() : { drawn: [] as string[], ticked: [] as string[] }
      const surely = [...held].flatMap(([nid, tick]) => (tick === 'on' ? nid : []))
      return {
        count,
        surely,
        wrong(nids) {
          const size = new Set(nids).size
          if (nids.length !== size || size !== (count ?? size)) return `${count} were counted`
          const more = nids.filter((nid) => !held.has(nid) || (drawn.includes(nid) && !ticked.includes(nid)))
          if (more.length) return `nobody has ticked ${more.join(' ')}`
          const less = surely.filter((nid) => !nids.includes(nid) && !loose.has(nid))
          return less.length ? `ticked were also ${less.join(' ')}` : undefined
        },
      }
    },
    /** to be called before a button of a sheet or dialog is tapped */
    asks() {
      const sheet = overlay()!
      const page = shell.stack.findLast(({ id }) => pages.has(id))
      const isBeneath = page === top()
      // a name is written in a sheet, above which a question may come up
      const beneath = sheet.parentElement!.children.flatMap((one) =>
        one === sheet ? [] : (questions.get(one)?.text ?? []),
      )
      asked = questions.get(sheet) ?? {
        text: [...beneath, near('*')[0]!.textContent, near('input')[0]?.value ?? ''].join('\n'),
        here: isBeneath ? listed() : new Set(),
        choice: page && this.now(isBeneath ? chosen().count : undefined, page.id),
      }
      questions.set(sheet, asked)
    },
    /** what was asked last, and why these units are not the ones that were chosen then */
    ordered(nids: readonly string[]) {
      // a name that others have given may stay
      const theirs = /^Theirs: .*$/m.exec(asked.text)?.[0] ?? ''
      const kept = [...building.units.values()].filter(({ nid, name }) => !nids.includes(nid) && theirs.includes(name))
      const meant = [...nids, ...kept.map(({ nid }) => nid)]
      return { asked, wrong: asked.choice ? asked.choice.wrong(meant) : 'nothing' }
    },
    judge: {
      meddled(_, nid) {
        loose.add(nid)
        if (top() && looksUp() && !here().has(nid)) here().set(nid, 'maybe') // the filter may find it now
      },
      // heat pumps begin anew once the answer to a command is there
      taken({ nids }: Command) {
        for (const nid of nids) if (building.units.get(nid)?.family.id === 'commercialHeatPump') loose.add(nid)
      },
    } satisfies Judge,
  }
}

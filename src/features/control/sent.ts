import { computed, shallowReactive } from 'vue'
import type { ControlItem } from '@/api/calls/control'
import type { Offer } from './offer'
import { masterOf } from './ranges'
import type { Section } from './spec'
import type { Wishes } from './wishes'

type Values = readonly (readonly [name: string, value: string])[]

/** What was sent, and so what is left of the wishes: what was set and not sent yet. */
export function useSent<U>(
  { one, loaded, has, obeyed, renewed }: Offer<U>,
  { wishes, shown, values }: Wishes,
  sectionOf: (name: string) => Section | undefined,
) {
  /** the values sent last: of one unit until it has obeyed, of many units ever since the cloud has accepted them */
  const last = shallowReactive(new Map<string, string>())
  /** the commands that many units may have been told from here, though the cloud has not answered yet */
  const toldMany = new Set<string>()
  /** what one unit was sent last, until it is known to have done it */
  let awaited: { sent: Values; done(): void } | undefined

  /**
   * Call it when commands are sent, and call what it returns once they are done. What is set in between remains to be
   * sent, and so does what was set since these were on the screen: `output` gives what would be sent now.
   */
  function sending(controls: readonly ControlItem[], output: (section: Section) => readonly ControlItem[]) {
    const sent = controls.map(({ name, value }) => [name, String(value)] as const)
    const sections = new Set(controls.flatMap(({ name }) => sectionOf(name) ?? []))
    const told = new Map(sent)
    const later = new Set(
      [...sections].flatMap(output).flatMap((now) => (told.get(now.name) === now.value ? [] : now.name)),
    )
    // includes values that were not sent because of "off": they must be forgotten too, since the unit does not have
    // them
    const before = [...wishes].filter(([name]) => sections.has(sectionOf(name)!) && !later.has(name))
    return one ? toOne(sent, before) : toMany(sent, before)
  }
  type Wished = readonly (readonly [name: string, values: readonly string[]])[]

  function toOne(sent: Values, before: Wished) {
    for (const [name, value] of sent) last.set(name, value)
    // a figure that was set for another mode than the one that is sent is given up
    for (const [name] of before) if (masterOf(loaded.value[name]) && shown.value[name]?.by !== name) wishes.delete(name)
    function done() {
      awaited = undefined
      for (const [name, value] of sent) {
        last.delete(name)
        if (wishes.get(name)?.at(-1) === value) wishes.delete(name)
      }
      obeyed(sent)
      for (const [name, values] of before) if (wishes.get(name) === values) wishes.delete(name)
    }
    awaited = { sent, done }
    return done
  }
  function toMany(sent: Values, before: Wished) {
    for (const [name] of [...before, ...sent]) toldMany.add(name)
    return () => {
      for (const [name, values] of before) last.set(name, values.at(-1)!)
      for (const [name, value] of sent) last.set(name, value)
    }
  }

  /** the unit was looked at again: it may have obeyed, though no answer said so */
  function look() {
    if (awaited?.sent.every(([name, value]) => has(name) === value && !renewed().includes(name))) awaited.done()
  }
  function forget() {
    last.clear()
    toldMany.clear()
  }

  /** the commands that were set and not sent */
  const left = computed(() => {
    const isNew = (name: string) => shown.value[name]?.by === name && (one || last.get(name) !== values.value[name])
    return [...wishes.keys()].filter(isNew)
  })
  /** the sections in which something was set and not sent */
  const changed = computed(() => {
    const found = new Set(left.value.map(sectionOf))
    return { normal: found.has('normal'), lock: found.has('lock'), eco: found.has('eco') }
  })

  return {
    sending,
    look,
    forget,
    left,
    changed,
    /**
     * Whether leaving the page loses something that was set. With `underWay`, values that are being sent right now do
     * not count.
     */
    unsent: (underWay = false) => left.value.some((name) => !underWay || last.get(name) !== values.value[name]),
    /** the units were not told anything else than this from here */
    agrees: (name: string, value: string) => (one ? (last.get(name) ?? value) === value : !toldMany.has(name)),
  }
}

import { computed, ref, type MaybeRefOrGetter } from 'vue'
import type { ControlItem } from '@/api/calls/control'
import { useOffer, type Subjects } from './offer'
import { masterOf } from './ranges'
import { useSent } from './sent'
import { isSet, UNSET, type Box, type CommandSpec, type Section } from './spec'
import { useWishes } from './wishes'

export interface EditorOptions<U> extends Subjects<U> {
  /** boxes that the page draws itself; they stay in the output */
  owns?: readonly string[]
  /** commands whose value cannot be changed here */
  fixed?: MaybeRefOrGetter<readonly string[]>
}

/**
 * Composes commands, and does not send them. Everything follows from three things: what is on offer for the units
 * (`useOffer`), what somebody wishes (`useWishes`), and what was sent already (`useSent`).
 */
export function useCommandEditor<U extends { nid?: string; controllable?: boolean }>(
  spec: CommandSpec<U>,
  { owns = [], fixed = [], ...subjects }: EditorOptions<U>,
) {
  const { scene } = subjects
  const boxes = Object.entries(spec.commands).map(([name, row]): Box => ({ name, ...row }))
  const sectionOf = (name: string) => spec.commands[name]?.section
  const offer = useOffer(spec, subjects)
  const { one, items, loaded, has, units } = offer
  const wished = useWishes(spec, offer, scene, fixed)
  const { shown, values, disabled, isBound, rests } = wished
  const sent = useSent(offer, wished, sectionOf)
  /** somebody has set something since it was loaded or filled */
  const touched = ref(false)

  /** with `keep`, what was set here stays; everything else is shown as the unit has it now */
  const load = (keep = false) =>
    offer.load(() => {
      if (keep) return sent.look()
      touched.value = false
      sent.forget()
      wished.giveUp()
    })

  function set(name: string, value: string) {
    if (disabled(name) || values.value[name] === value || (value === UNSET && isBound(name))) return
    touched.value = true
    // Setting the present value again leaves nothing to send, unless it was sent to many units from here: that can be
    // repeated.
    const isBack = () =>
      value === has(name) && sent.agrees(name, value) && !wished.comes(name) && !offer.renewed().includes(name)
    wished.set(name, value, isBack)
  }

  /** shows a stored list of commands; those that it does not name are left out */
  function fill(list: readonly ControlItem[]) {
    touched.value = false
    const given = Object.fromEntries(list.map(({ name, value }) => [name, String(value)]))
    for (const name of Object.keys(loaded.value))
      if (sectionOf(name) === 'normal') wished.wish(name, ...(isSet(given[name]) ? [given[name]] : []))
  }

  /** sets what the unit was told and has not done, also what cannot be set by hand while it is off */
  function repeat(list: readonly ControlItem[]) {
    for (const { name } of list) wished.repeated.add(name)
    for (const { name, value } of list) if (name in items.value) set(name, String(value))
  }

  const hidden = computed(
    () => new Set(spec.hidden?.(values.value, scene, (name) => offer.allowed(name, values.value))),
  )
  const offered = (name: string) => name in items.value && !hidden.value.has(name)

  const sections = computed(
    () =>
      Object.fromEntries(
        (['normal', 'lock', 'eco'] as const).map((section) => [
          section,
          boxes.filter((box) => box.section === section && offered(box.name) && !owns.includes(box.name)),
        ]),
      ) as Record<Section, Box[]>,
  )

  /** stands inside another box whose present value makes it meaningless */
  function idle(name: string): boolean {
    const inside = spec.commands[name]?.inside
    return !!inside && (!inside.while.includes(values.value[inside.box] ?? '') || idle(inside.box))
  }
  /**
   * The commands of a section to be sent: those that were set here and can be carried out, and those that must go with
   * them.
   */
  function output(section: Section): ControlItem[] {
    const able = Object.keys(spec.commands)
      .filter((name) => sectionOf(name) === section && isSet(values.value[name]) && offered(name))
      .filter((name) => !rests(name) && !idle(name))
    const said = able.filter((name) => shown.value[name]!.by)
    const besides = said.length ? offer.renewed() : []
    // many units always get a new mode together with the temperature that is shown for it, since each may have another
    // one
    const goesAlong = (name: string) => !one && said.includes(masterOf(loaded.value[name]) ?? '')
    return able
      .filter((name) => said.includes(name) || besides.includes(name) || goesAlong(name))
      .map((name) => ({ name, value: values.value[name]! }))
  }

  const usualOf = (name: string) => offer.usualOf(name, values.value)
  return {
    power: spec.power,
    ready: offer.ready,
    failed: offer.failed,
    single: one,
    get values() {
      return values.value
    },
    has,
    loaded: loaded as Readonly<typeof loaded>,
    items,
    optionsOf: offer.optionsOf,
    capable: (name: string) => (one ? undefined : spec.capable?.(name, units())),
    note: (name: string) => spec.note?.(name, units(), values.value),
    sections,
    /** the boxes in a section whose values were set and not sent */
    left: (section: Section) => boxes.filter((box) => box.section === section && sent.left.value.includes(box.name)),
    changed: sent.changed,
    unsent: sent.unsent,
    overtaken: wished.overtaken,
    touched,
    isBound,
    isOff: wished.isOff,
    load,
    set,
    /** adds a command to the list that is sent, or leaves it out */
    setOn: (name: string, on: boolean) => set(name, on ? usualOf(name) : UNSET),
    usualOf,
    fill,
    repeat,
    output,
    renewed: offer.renewed,
    sending: (controls: readonly ControlItem[]) => sent.sending(controls, output),
    disabled,
    rests,
    rangeOf: (name: string) => offer.rangeOf(name, values.value),
    lockLeaves: (name: string) => offer.lockLeaves(name, values.value),
    reading: offer.reading,
    allowed: (name: string) => offer.allowed(name, values.value),
    forced: offer.forced,
  }
}

export type CommandEditor = ReturnType<typeof useCommandEditor>

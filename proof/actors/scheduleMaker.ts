/*
 * Walks through the pages of a schedule by taps, and tells from what is on the screen which step
 * it has reached. The choice of machines fills `chosen`, from which `meant` later works out whom a
 * command is for; `set` files each command under the heading that `compose` has noted in `type`.
 * The judge hears of the plan only when the page reports success. Leaving the schedule pages ends
 * the work without a plan.
 */
import { t } from '@/locale'
import { isHeatPump } from '../../cloud/building/heatPump'
import type { Unit } from '../../cloud/model/machines'
import type { Judge, Maker, Plan, World } from '../moments'
import { all, near, one, overlay, route, tap, write } from '../phone/phone'
import type { Piece } from '../phone/screen'
import type { meanings } from '../reading/meanings'

const checked = (piece: Piece) => piece.getAttribute('aria-checked') === 'true'
const says = (text: string) => (piece: Piece) => piece.textContent.includes(text)

/** Whoever makes a schedule: fills in what it asks for, chooses machines and what they are told, and saves it. */
export function scheduleMaker(
  { building, dice, tell }: World,
  judge: Required<Judge>,
  { settings }: ReturnType<typeof meanings>,
): Maker {
  const name = `Plan ${dice.below(1e6)}`
  const units = [...building.units.values()]
  let chosen: Unit[] = []
  /** the commands of the schedule, by the heading that the page gives to a type of machine */
  const commands = new Map<string, Plan['commands'][number]>()
  /** the heading whose command is being made */
  let type = ''
  let done = false

  const press = (piece: Piece | undefined) => {
    if (!piece) return undefined
    tell(`${route()} "${(piece.textContent.trim() || piece.getAttribute('aria-label') || '').slice(0, 30)}"`)
    return tap(piece)
  }
  /** to the next step; for a moment after each step the button takes no taps, and is tapped again later */
  const next = () => press(all('.btn').findLast((piece) => piece.closest('.btn-row')))
  const finish = () => void (done = true)

  function answer() {
    const ok = near('.ok')[0]
    if (!ok) {
      // either the schedule is saved, or another one is in conflict with it
      if (near('h2').some(says(t('page.schedule.createSuccess')))) {
        judge.planned({ name, commands: [...commands.values()] })
        return finish()
      }
      const buttons = near('.btn')
      // With fewer than two buttons the work counts as done, though a lone button is still tapped.
      // With more, the last one is tapped and the next `act` looks again.
      if (buttons.length < 2) finish()
      return press(buttons.at(-1))
    }
    const daily = near('[role=radio]').find(says(t('page.schedule.create.daily')))
    // This takes two turns: the first chooses daily, a later one finds it checked and taps ok.
    if (daily) return press(checked(daily) ? ok : daily)
    return press(dice.happens(0.4) ? (dice.of(near('[role=radio]')) ?? ok) : ok)
  }

  /** opens all groups, and gives the devices that have a tick */
  async function unfold() {
    // Searched anew after each tap, since an opened group may show more closed ones.
    for (let closed; (closed = all('[aria-expanded=false]').find((piece) => piece.closest('.node')));) await tap(closed)
    const ticked = all('.tick[role=checkbox]')
      .filter(checked)
      .map((piece) => piece.getAttribute('aria-label'))
    return units.filter((unit) => ticked.includes(unit.name))
  }
  async function choose() {
    const ticks = all('.tick[role=checkbox]')
    const trees = all('[role=switch]').filter((piece) => piece.closest('.kind'))
    if (trees.length && (!ticks.length || dice.happens(0.2))) return press(dice.of(trees))
    // A missing count gives NaN and a count of 0 is falsy as well, so nobody goes on before
    // something is chosen.
    if (!Number(one('[data-chosen]')?.textContent) || dice.happens(0.6)) {
      const folded = all('[aria-expanded=false]').filter((piece) => piece.closest('.node'))
      return press(dice.of([...ticks, ...folded, ...all('.all')]))
    }
    chosen = await unfold()
    return next()
  }

  /** the machines that a heading means */
  const meant = (heading: string) => {
    const heats = heading === t('page.heatpump.keepWarn')
    const warms = heading === t('page.heatpump.hotWater')
    // Two indoor units chosen together with one heat pump give just the two indoor units here; if
    // only heat pumps are chosen, all of them are meant.
    if (!heats && !warms) return chosen.filter((unit) => chosen.every(isHeatPump) || !isHeatPump(unit))
    return chosen.filter(
      (unit) => isHeatPump(unit) && unit.type.master === (heats ? 'heatingUnit' : 'heatingWaterUnit'),
    )
  }
  function compose() {
    for (const add of all('[data-add]')) {
      const place = add.closest('.empty') ?? add
      // The nearest h3 before the button, among its siblings, is its heading. A button inside an
      // `.empty` block is placed by that block.
      const before = place.parentNode!.children.slice(0, place.parentNode!.children.indexOf(place))
      const heading = before.findLast(({ localName }) => localName === 'h3')?.textContent.trim() ?? ''
      if (commands.has(heading)) continue
      type = heading
      return press(add)
    }
    return next()
  }
  async function set(save: Piece) {
    if (!dice.happens(0.3)) {
      const boxes = all('.option, .step, [role=switch], [role=radio]').filter((piece) =>
        piece.closest('[data-command]'),
      )
      const times = all('.row').filter((piece) => piece.localName === 'button')
      return press(dice.of(dice.happens(0.2) || !boxes.length ? times : boxes))
    }
    const isOn = all('.val')[0]?.textContent.trim() !== t('page.task.detail.off')
    // Read before the tap on save, as the page may be gone afterwards. A command that switches off
    // consists of `onOff` 0 alone.
    const shown = [{ name: 'onOff', value: isOn ? '1' : '0' }, ...(isOn ? settings() : [])]
    await press(save)
    // If the same button is still there, the command was not accepted: nothing is filed, and a
    // later turn tries again.
    if (!all('.btn.wide').includes(save)) commands.set(type, { nids: meant(type).map(({ nid }) => nid), shown })
  }

  return {
    isDone: () => done,
    async act() {
      if (overlay()) return answer()
      if (!/schedule/.test(route()!)) return finish()
      const field = one('input')
      if (field && !field.value) return write(field, name)
      const empty = all('.field').filter(({ localName }) => localName === 'button')
      // Excluded dates do not count as missing, so a schedule can do without them.
      const missing = empty.find(
        (piece) => piece.querySelector('.none') && !says(t('page.zef.schedule.detail.exculdeDates'))(piece.parentNode!),
      )
      if (missing) return press(missing)
      const save = all('.btn.wide').find(says(t('page.zef.schedule.detail.save.instruct')))
      if (save) return set(save)
      if (one('.kind') || one('[data-chosen]')) return choose()
      return one('[data-add]') ? compose() : next()
    },
  }
}

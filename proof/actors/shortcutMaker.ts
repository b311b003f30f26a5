import { t } from '@/locale'
import type { Unit } from '../../cloud/model/machines'
import type { Judge, Maker, World } from '../moments'
import { all, near, one, overlay, route, tap, write } from '../phone/phone'
import type { Piece } from '../phone/screen'
import type { meanings } from '../reading/meanings'

const checked = (piece: Piece) => piece.getAttribute('aria-checked') === 'true'
const says = (text: string) => (piece: Piece) => piece.textContent.includes(text)

/** Whoever makes a shortcut, and then runs one at home: their own, or one that every project has. */
export function shortcutMaker(
  { building, dice, tell }: World,
  judge: Required<Judge>,
  { settings }: ReturnType<typeof meanings>,
): Maker {
  const name = `Mine ${dice.below(1e6)}`
  const rooms = [...building.units.values()].filter(({ family }) => family.id === building.main)
  /** the devices that should be chosen by now, read from the labels of what was tapped */
  const chosen = new Set<Unit>()
  let commands: ReturnType<typeof settings> = []
  /** the shortcut that was tapped at home: the app asks whether to run it */
  let asks: string | undefined
  let done = false

  const press = (piece: Piece | undefined) => {
    if (!piece) return undefined
    tell(`${route()} "${(piece.textContent.trim() || piece.getAttribute('aria-label') || '').slice(0, 30)}"`)
    return tap(piece)
  }
  const next = () => press(all('.btn').findLast((piece) => piece.closest('.btn-row')))

  /** the devices in a group and below it; `path` holds the names of the groups that lead there */
  function unitsIn(path: readonly string[], parentId = 0): Unit[] {
    const groups = [...building.groups.values()].filter((group) => group.parentId === parentId)
    const [first, ...rest] = path
    if (first === undefined)
      return [...rooms.filter(({ groupId }) => groupId === parentId), ...groups.flatMap(({ id }) => unitsIn([], id))]
    const group = groups.find((one) => one.name === first)
    // no such group: `first` is "Ungrouped"
    return group ? unitsIn(rest, group.id) : rooms.filter(({ groupId }) => groupId === parentId)
  }
  function choose() {
    const path = all('button', one('nav'))
      .slice(1)
      .map((piece) => piece.textContent.trim())
    // `all` leaves out the button of the group that is open, since it is disabled
    const here = one('nav')?.children.findLast(({ localName }) => localName === 'button')
    if (here?.disabled && here !== one('nav')!.children[0]) path.push(here.textContent.trim())
    const ticks = all('.pick-units [role=checkbox]')
    if (chosen.size && dice.happens(0.3)) return next()
    const piece = dice.of([...ticks, ...all('.pick .row'), ...all('button', one('nav'))])
    if (piece && ticks.includes(piece)) {
      const label = piece.getAttribute('aria-label') ?? ''
      const unit = rooms.find((one) => one.name === label)
      const meant = piece.matches('.all') ? unitsIn(path) : unit ? [unit] : unitsIn([...path, label])
      const off = checked(piece)
      for (const each of meant)
        if (off) chosen.delete(each)
        else chosen.add(each)
    }
    return press(piece)
  }

  function answer() {
    const title = near('h2')[0]?.textContent ?? ''
    const buttons = near('.btn')
    if (title === t('page.shortcuts.successTip')) {
      return press(buttons[0]) // to the home
    }
    if (asks !== undefined) {
      // the names of those two that every project has tell whether they are for indoor units only
      const indoor = asks.includes('indoor')
      const units = [...building.units.values()].filter(({ family }) => !indoor || family.id === 'indoor')
      const value = /\bon$/.test(asks) ? '1' : '0'
      const own = { units: [...chosen], shown: commands }
      const { units: told, shown } = asks === name ? own : { units, shown: [{ name: 'onOff', value }] }
      judge.planned({
        name: asks === name ? name : value === '1' ? '设备全开' : '设备全关',
        byHand: true,
        commands: [{ nids: told.map(({ nid }) => nid), shown }],
      })
      done = true
    }
    return press(buttons.at(-1))
  }

  return {
    isDone: () => done,
    act() {
      if (overlay()) return answer()
      if (!/shortcuts-detail/.test(route()!)) {
        const offered = all('.shortcut').filter((piece) => /^(Mine|All .* o)/.test(piece.textContent.trim()))
        const piece = offered.find(says(name)) && dice.happens(0.7) ? offered.find(says(name)) : dice.of(offered)
        asks = piece?.textContent.trim()
        return press(piece)
      }
      const field = one('input')
      if (field && !field.value) return write(field, name)
      if (one('.pick-units')) return choose()
      const boxes = all('.option, .step, [role=switch]').filter((piece) => piece.closest('[data-command]'))
      if (all('.btn').some((piece) => piece.getAttribute('aria-busy') === 'true')) return undefined // it is being saved
      if (boxes.length && dice.happens(0.7)) return press(dice.of(boxes))
      if (boxes.length) commands = settings()
      return next()
    },
  }
}

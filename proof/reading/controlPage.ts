import { t } from '@/locale'
import { top } from '@/shell/stack'
import { families, type Building } from '../../cloud/model/machines'
import type { Command, Touch } from '../moments'
import { all, one, route } from '../phone/phone'
import type { Piece } from '../phone/screen'
import { inWords, type Meant } from './meant'
import { scaleOf, shownCommands, waits, type Shown } from './seen'
import type { Chosen } from './ticks'

/** The commands that choose a mode. */
export const MODES: readonly string[] = ['runMode', 'modeSetting']

/** Commands that may be sent though nobody has set them, each with those beside which it may be sent. */
const GOES_WITH: Readonly<Record<string, readonly string[]>> = {
  tempSetting: MODES,
  fan7SpeedSetting: ['runMode'],
  lockOn: ['lockOff'],
  lockOff: ['lockOn'],
}

/** What somebody who has only watched the taps knows of one command on the page. */
interface Known {
  /** a finger was on it */
  touched?: boolean
  /** a tap has changed its value, and the unit does not have that yet */
  set?: boolean
  /** the value before the first of these taps */
  first?: string
  /** a new mode has brought it to its lowest value, though it allows the old one */
  lost?: boolean
  /** the last value that was sent from this page */
  sent?: string
}

/**
 * Watches somebody who sets commands on the page in front, for one unit or for several, and so knows what its "Send" may
 * command. Another page begins anew.
 */
export function controlPage(building: Building) {
  let page: number | undefined
  let commands = new Map<string, Known>()
  function isNew(): boolean {
    if (page === top()?.id) return false
    page = top()?.id
    commands = new Map()
    return true
  }
  const known = (name: string): Known => commands.get(name) ?? {}
  const learn = (name: string, more: Known) => void commands.set(name, { ...known(name), ...more })

  const isOfHeatPumps = () => /heatpump/i.test(route()!)
  function settings(): Shown[] {
    const pumps = isOfHeatPumps() || !!one('[data-command=modeSetting], [data-command=waterLevelSetting]')
    return shownCommands(families.get(pumps ? 'commercialHeatPump' : building.main)!)
  }

  /** the command that switches machines on and off */
  const power = families.get(building.main)!.abilities.acStatus ? 'acStatus' : 'onOff'
  /** the command that a piece of the screen sets */
  const nameOf = (piece: Piece) =>
    piece.closest('[data-command]')?.getAttribute('data-command') ??
    (piece.matches('.power') ? power : piece.matches('.step') ? 'tempSetting' : '')

  /** the unit that the page is about, if it is one, by its title */
  function unit() {
    const title = one('h1')?.textContent
    const { nid = '' } = top()?.query ?? {}
    // whoever has opened its page may not have heard of a new name
    return [...building.units.values()].find(({ name }) => name === title) ?? building.units.get(nid)
  }

  /** Whether the page says that some of the heat pumps are off or on standby. */
  function someRest(): boolean {
    const list = one('details')
    return (
      !!one('.water')?.textContent.includes(t('pages.heatpump-remote-control.control.hotWater.正在待机中')) ||
      (!!list && all('.row', list).some((row) => row.textContent.endsWith(t('page.task.detail.off'))))
    )
  }

  return {
    power,
    settings,
    nameOf,
    unit,

    /** What "Send" may command to these units: what was set by hand, and what belongs to it. */
    sends(units: Chosen): Meant {
      const shown = settings()
      const shownAs = (name: string) => shown.find((one) => one.name === name)
      const alone = units.count === 1 ? building.units.get(units.surely[0] ?? '')?.settings : undefined
      const setByHand = shown.filter(({ name }) => known(name).set)

      /** what was tapped up to now: more may be tapped before the command arrives */
      const tapped = new Set([...commands].flatMap(([name, { touched, set }]) => (touched || set ? name : [])))
      /** The cloud may hear of what was tapped, of what stands in its box, and of what goes with it. */
      const may = (name?: string): boolean =>
        !!name &&
        !known(name).lost &&
        (tapped.has(name) || may(shownAs(name)?.inside) || (GOES_WITH[name] ?? []).some((other) => tapped.has(other)))

      /** It has to hear of what was set by hand, unless the units have it already or were told. */
      const must = ({ name, value }: Shown) => {
        const { first, sent } = known(name)
        if (alone?.[name] === value) return false
        if (sent === undefined) return value !== first // else it was set back
        return !alone || value !== sent // one unit need not hear it again, also if somebody else has set it since
      }
      const needed = setByHand.filter(must)

      // commands to heat pumps that are shown as on may switch them on too, and have to where some of them rest
      const on = isOfHeatPumps() ? shown.find(({ name, value }) => name === 'onOff' && value === '1') : undefined
      if (on && someRest()) needed.push(on)

      return {
        text: inWords(units, setByHand),
        page,
        shown,
        fits: (nids, told) =>
          !units.wrong(nids) &&
          // else it was sent from another part of the page, before they came to this one
          told.some(({ name }) => shownAs(name)) &&
          told.every(({ name }) => may(name) || name === on?.name) &&
          told.every(({ name, value }) => String(value) === (shownAs(name)?.value ?? String(value))) &&
          needed.every(({ name }) => told.some((one) => one.name === name)),
      }
    },

    /** To be called before a tap, and the function given back after it: what the tap has changed was set by hand. */
    watch(piece: Piece): () => Touch | undefined {
      isNew()
      const name = nameOf(piece)
      const values = () => new Map(settings().map((shown) => [shown.name, shown.value]))
      const before = values()
      /** A new mode may bring the temperature, or the like, to the lowest value of its scale. */
      function isLost(one: string, old: string, now: string): boolean {
        const scale = one !== name && GOES_WITH[one]?.includes(name) ? scaleOf(one) : undefined
        return !!scale?.takes(old) && Number(now) === scale.min
      }
      return () => {
        if (isNew()) return undefined
        learn(name, { touched: true })
        const after = values()
        for (const [one, now] of after) {
          const old = before.get(one)
          if (old === now || (old === undefined && one !== name)) continue // what has only come up was not set
          if (old !== undefined && isLost(one, old, now)) learn(one, { lost: true })
          else learn(one, { lost: false, set: true, first: known(one).first ?? old })
        }
        return { name, nid: unit()?.nid, before, after }
      }
    },

    /** What a single unit has carried out need not be sent again from its page. If an answer was lost, it may be. */
    forget(told: readonly Command[], lost: boolean) {
      for (const { controls, meant } of told)
        if (meant?.page === page) for (const { name, value } of controls) learn(name, { sent: String(value) })
      // one that has not arrived yet may still change what the unit has
      const alone = [...commands.values()].some(({ set }) => set) && !waits() ? unit() : undefined
      if (!alone) return
      const shown = new Map(settings().map(({ name, value }) => [name, value]))
      for (const [name, { sent }] of commands)
        if (sent !== undefined && (shown.get(name) ?? sent) === sent && alone.settings[name] === sent)
          learn(name, { set: false, touched: lost || !shown.has(name) })
    },
  }
}

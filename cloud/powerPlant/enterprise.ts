import { has, type Building, type Unit, type Site } from '../model/machines'
import { buildingOf } from '../building/units'
import { chance, dayText } from '../core/clock'

const DAY = 86_400_000

/** What a project has agreed with the virtual power plant. */
export interface Enterprise {
  site: Site
  /** electricity accounts; none before it has signed */
  accounts: readonly string[]
  signed: number
  /** kW that each account can save */
  promised: number
  /** devices that take no part; all others do */
  out: ReadonlySet<string>
  /** when the devices of an account were changed */
  changes: { account: string; at: number }[]
  notify: { smsNotify: boolean; appNotify: boolean }
  /** who is told of new tasks */
  told: ReadonlySet<string>
}

/** The setting by which units take less power for a while. */
export const SAVING = 'isEconomicRunning'
const canSave = ({ family: { abilities }, type }: Unit) => !!abilities[SAVING] && has(abilities[SAVING], type.code)

/** kW that a running unit takes less while it saves. */
export function savingOf(unit: Unit): number {
  const power = (value: string) => unit.family.power({ ...unit, settings: { ...unit.settings, [SAVING]: value } })
  return power('0') - power('1')
}

/** The devices in `building` that can take part. Each belongs to the account of its outdoor system. */
export function devicesOf({ accounts }: Enterprise, building: Building, wanted = accounts): Unit[] {
  const { systems } = buildingOf(building.site)
  const accountOf = new Map(systems.map(({ nid }, i) => [nid, accounts[i % accounts.length]]))
  const onOne = ({ systemId }: Unit) => wanted.includes(accountOf.get(systemId) ?? accounts[0]!)
  return [...building.units.values()].filter((unit) => canSave(unit) && onOne(unit))
}

const enterprises = new WeakMap<Building['site'], Enterprise>()
export function enterpriseOf(building: Building): Enterprise {
  const { site, since } = building
  const known = enterprises.get(site)
  if (known) return known
  const made: Enterprise = {
    site,
    accounts: Array.from(
      { length: site.accounts ?? 0 },
      (_, i) => `33${String(Math.floor(chance(site.id, 'account', i) * 1e11)).padStart(11, '0')}`,
    ),
    signed: since - 400 * DAY,
    promised: 0,
    out: new Set(),
    changes: [],
    notify: { smsNotify: false, appNotify: true },
    told: new Set(),
  }
  const all = devicesOf(made, buildingOf(site)).reduce((sum, unit) => sum + savingOf(unit), 0)
  made.promised = (0.6 * all) / Math.max(1, made.accounts.length)
  enterprises.set(site, made)
  return made
}

/** How often a year the devices of an account can be changed. */
export const MOST_CHANGES = 3
export const changesOf = ({ changes, site }: Enterprise, account: string, time: number) => {
  const year = (at: number) => dayText(at, site.zone).slice(0, 4)
  return changes.filter((one) => one.account === account && year(one.at) === year(time)).length
}

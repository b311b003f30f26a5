import type { UnitListAsk } from '../../src/api/calls/devices'
import { refuse } from '../core/serve'
import { dictionaries } from '../dictionaries'
import type { Building, Unit } from '../model/machines'
import { statusOf, wordsOf } from './units'

const VENTILATOR = '13'
/** The modes that units are listed and counted by. Ventilators have modes of their own behind the same values. */
const MODES = [
  { name: 'cool', value: '2', vents: false, en: 'Cool', cn: '制冷' },
  { name: 'heat', value: '3', vents: false, en: 'Heat', cn: '制热' },
  { name: 'fan', value: '1', vents: false, en: 'Fan', cn: '送风' },
  { name: 'dry', value: '6', vents: false, en: 'Dry', cn: '除湿' },
  { name: 'heatexchange', value: '2', vents: true, en: 'heat exchange', cn: '热交换' },
  { name: 'freeRefrigeration', value: '1', vents: true, en: 'free cooling', cn: '免费制冷' },
  { name: 'bypass', value: '3', vents: true, en: 'bypass', cn: '旁通' },
  { name: 'automatic', value: '7', en: 'Auto', cn: '自动' },
]
const modeOf = ({ type, settings }: Unit) =>
  MODES.find(
    ({ value, vents }) => value === settings.runMode && (vents === undefined || vents === (type.code === VENTILATOR)),
  )

/** The values of the filter `vrfIndoorTypeName` with the type of unit that they mean. "IDU" means all other types. */
const CATEGORIES: Record<string, string> = { HRV: VENTILATOR, AHUkit: '26', FAPU: 'none here' }
const inCategory = ({ type }: Unit, name: string) =>
  name === 'IDU' ? !Object.values(CATEGORIES).includes(type.code) : CATEGORIES[name] === type.code || type.name === name

/** All fields that a filter may have. Any other is refused: a misspelt filter must never mean "all". */
const KNOWN = new Set(
  'projectId deviceType status runMode vrfIndoorTypeName vrfNid vrfNids name esSearchReq groupQries unGroupDevice pageIndex pageSize cardView origin orderBy orderDirection sorted query isAll controls nidList repeatCheck showUngroup'.split(
    ' ',
  ),
)

const LISTS = ['runMode', 'vrfNids', 'esSearchReq', 'groupQries'] as const

/** The one filter of the cloud: the list, its counts and a command to all that match see the same units. */
export function matching({ units, groups, main }: Building, ask: Partial<UnitListAsk>): Unit[] {
  for (const name of Object.keys(ask)) if (!KNOWN.has(name)) refuse(`Unknown filter: ${name}`)
  for (const name of LISTS) if (ask[name] !== undefined && !Array.isArray(ask[name])) refuse(`${name} is no list`)
  const { status, runMode = [], vrfIndoorTypeName, vrfNid, vrfNids = [], esSearchReq = [], groupQries = [] } = ask
  const sorts = new Set([ask.deviceType ?? main].flat())
  const name = String(ask.name ?? '').toLowerCase()
  const wanted = String(status ?? '')
  const inside = new Set<number>()
  const add = (id: number) => {
    inside.add(id)
    for (const group of groups.values()) if (group.parentId === id) add(group.id)
  }
  for (const { groupId, ungrouped } of groupQries) {
    if (!(Number(groupId) > 0)) refuse(`Unknown group: ${groupId}`) // 0 is above all groups, and would mean every unit
    if (!ungrouped) add(Number(groupId))
    else inside.add(Number(groupId) === 1 ? 0 : Number(groupId))
  }
  if (ask.unGroupDevice) inside.add(0)
  const systems = new Set([...vrfNids, ...(vrfNid ? [vrfNid] : [])])
  const modes = new Set(runMode)
  // values of one lock are alternatives, different locks must all match; the app's choice "none" asks for each lock
  // with "0"
  const locks = new Map<string, Set<string>>()
  for (const { esSearchReqName, esSearchReqValue } of esSearchReq)
    locks.set(esSearchReqName, (locks.get(esSearchReqName) ?? new Set()).add(String(esSearchReqValue)))
  const held = [...locks]
  return [...units.values()].filter(
    (unit) =>
      (sorts.has(unit.family.id) || sorts.has(unit.type.code)) &&
      (!wanted || statusOf(unit) === wanted) &&
      (!modes.size || modes.has(modeOf(unit)?.name ?? '')) &&
      (!vrfIndoorTypeName || inCategory(unit, vrfIndoorTypeName)) &&
      (!systems.size || systems.has(unit.systemId)) &&
      (!inside.size || inside.has(unit.groupId)) &&
      (!name || wordsOf(unit).includes(name)) &&
      held.every(([lock, values]) => values.has(unit.settings[lock]!)),
  )
}

export function counts(units: readonly Unit[]) {
  const off = units[0]?.family.offCode ?? '3'
  const found = new Map(['1', off, '2', '0'].map((code) => [code, 0]))
  for (const unit of units) {
    const status = statusOf(unit)
    const code = status === '3' ? off : status
    found.set(code, found.get(code)! + 1)
  }
  const named = [...found].map(([code, value]) => {
    const { 'en-US': en, 'zh-CN': cn } = dictionaries.deviceStatus[code]!
    return { code, value, desc: en, en, cn }
  })
  return { total: units.length, deviceStatus: named }
}

/** In which modes the running units work. */
export function modeCounts(units: readonly Unit[], language: 'en' | 'cn') {
  const running = units.filter((unit) => statusOf(unit) === '1').map(modeOf)
  return MODES.map((mode) => ({
    code: mode.value,
    en: mode.en,
    cn: mode.cn,
    i18n: language === 'cn' ? mode.cn : mode.en,
    value: running.filter((one) => one === mode).length,
  }))
}

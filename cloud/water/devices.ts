/*
 * Answers the calls about a project's machines with cards, details and parameter lists, and keeps
 * for each person a sort order and favourite parameters. A call first finds its machines through
 * `machineFor` or `machinesOf`, then `valuesNow` takes one reading through the machine's panel.
 * `textOf` turns the raw values into strings, which cards, tiles and property lists share. An
 * offline machine yields an empty reading, so its gauges still appear but without a value. What
 * people keep lives in memory in `kept`, written by `saveSortRule` and `collect` and read back
 * when lists are built.
 */
import type { CardParam, ChillerCard, ChillerProperty } from '../../src/api/calls/chiller'
import type { Machine } from '../building/chiller'
import { counts } from '../building/filter'
import { statusOf } from '../building/units'
import { chance, localText, now } from '../core/clock'
import { keptIn } from '../core/keep'
import { refuse, say, serve, serveAlike, type Call } from '../core/serve'
import type { Person } from '../people'
import { buildingFor, siteOf } from '../projects'
import { courseOf, lastHeard, zoneOf } from './course'
import { listed, machineFor, machinesOf, panelOf } from './find'
import { gatewayOf } from './gateways'
import { GROUPS, rounded, type Gauge, type Values } from './gauges'

const namesOf = ({ en, cn }: Gauge) => ({ cn, en })

/** What a machine measures now; nothing while it is offline. */
function valuesNow(machine: Machine): Values {
  // `courseOf` prepares a span and returns a function of time; with one moment given, the span is
  // just that moment. Past the time an offline machine was last heard, that function returns
  // undefined, hence the empty reading.
  const state = courseOf(machine, now())(now())
  return state ? panelOf(machine).read(machine, state) : {}
}
const textOf = ({ key, digits, labels }: Gauge, values: Values) => {
  // Labels are tested before rounding so that a code stays "1" and does not become "1.0", which
  // would match no label. A figure is rounded and then padded to the same number of digits: with
  // the default of one, 7.25 becomes "7.3" and 7 becomes "7.0".
  const value = values[key]
  return value === undefined ? '' : labels ? String(value) : rounded(Number(value), digits).toFixed(digits ?? 1)
}
/**
 * A label is a triple of value, English and Chinese, hence index 1 or 2. Figures and codes without
 * a label come back as they are.
 */
const inWords = ({ labels }: Gauge, value: string, { language }: Call) =>
  labels?.find(([val]) => val === value)?.[language === 'cn' ? 2 : 1] ?? value

function params(machine: Machine, values: Values, which: 'up' | 'down', call: Call): CardParam[] {
  // `which` is also the name of the panel's key list. Each key in it must belong to a gauge of the
  // same panel, as the lookup below has no fallback.
  const { gauges, [which]: keys } = panelOf(machine)
  return keys.flatMap((key) => {
    const gauge = gauges.find((one) => one.key === key)!
    const value = textOf(gauge, values)
    // `value` is text here, so a reading of zero ("0.0") counts as present and keeps its tile;
    // only a missing one is dropped.
    if (which === 'down' && !value && !machine.offline) return [] // this type lacks it
    const name = inWords(gauge, value, call)
    const title = namesOf(gauge)
    const displayValue = which === 'down' ? name : title[call.language]
    return [{ pointKey: key, desc: JSON.stringify(title), value, name, unit: gauge.unit, displayValue }]
  })
}

function card(machine: Machine, call: Call, values = valuesNow(machine)): ChillerCard {
  // The panel's `up` list has to contain `running_status`: the card reads its value from here
  // without a fallback.
  const up = params(machine, values, 'up', call)
  return {
    nid: machine.nid,
    name: machine.name,
    status: statusOf(machine),
    masterSalveCode: machine.role,
    deviceOssIcon: { url: `/static/device/${machine.type.picture}.png` },
    runningStatus: { value: up.find(({ pointKey }) => pointKey === 'running_status')!.value },
    cardParamsUp: up,
  }
}

export const serialOf = ({ nid, type }: Machine) =>
  `${type.plate.replace('-', '')}${String(Math.floor(chance(nid, 'sn') * 1e8)).padStart(8, '0')}`

/** What somebody keeps for themselves: the order of a project's machines, and each machine's favourite parameters. */
const kept = new WeakMap<Person, Map<string, string[]>>()
/**
 * One map per person serves two uses: under a site's id lies the order of machine nids, under a
 * machine's nid the English titles of its favourites.
 */
const keptBy = ({ person }: Call) => keptIn(kept, person, () => new Map<string, string[]>())

/**
 * The order of the keys in `GROUPS` gives each group its number, counted from 1, so moving an
 * entry there renumbers the groups on pages.
 */
const ORDER = Object.keys(GROUPS)
/** What a machine tells of itself; an air-cooled chiller, for example, tells nothing of cooling water. */
function properties(call: Call, nid: string): ChillerProperty[] {
  const machine = machineFor(call, nid)
  const values = valuesNow(machine)
  const { gauges } = panelOf(machine)
  const collected = keptBy(call).get(machine.nid) ?? []
  return gauges
    .filter(({ key }) => machine.offline || key in values)
    .map((gauge) => ({
      title: namesOf(gauge),
      value: textOf(gauge, values),
      unit: gauge.unit,
      type: gauge.labels ? 'enum' : 'number',
      propertyEnums: gauge.labels?.map(([val, en, cn]) => ({ val, desc: { en, cn } })),
      group: gauge.groups.map((id) => {
        const [en, cn, val] = GROUPS[id]!
        // The position is counted among the panel's whole list, not the filtered one. If the
        // second of three gauges in a group is left out, the others keep 1 and 3.
        const seqId = gauges.filter(({ groups }) => groups.includes(id)).indexOf(gauge) + 1
        return { desc: { en, cn }, seqId, grpSeqId: ORDER.indexOf(id) + 1, val }
      }),
      isRealtimeCollect: collected.includes(gauge.en),
    }))
}

function collect(call: Call, ask: { nid: string; paramNameList: string[] }, add: boolean) {
  const machine = machineFor(call, ask.nid)
  const names = listed(ask.paramNameList)
  // All or nothing: a single unknown title refuses the whole request before anything is kept.
  // Titles are checked against the panel, not the present reading, so a gauge without a value can
  // be collected too.
  if (!names.length || !names.every((name) => panelOf(machine).gauges.some(({ en }) => en === name)))
    refuse(say(call, 'There is no such parameter', '参数不存在'))
  // Taking the names out first serves both directions. With A and B kept, adding A gives B, A,
  // without a second A; cancelling A leaves B.
  const others = (keptBy(call).get(machine.nid) ?? []).filter((name) => !names.includes(name))
  keptBy(call).set(machine.nid, add ? [...others, ...names] : others)
  return true
}

/** Sorted as the caller has saved it, with the rest behind. A system goes where one of its machines was put. */
function sorted<T extends Machine | Machine[]>(call: Call, projectId: string, list: T[]): T[] {
  const order = keptBy(call).get(siteOf(call, projectId).id) ?? []
  // `flat` lets a single machine and a system pass through the same search. With the saved order
  // n1-3, n1-1, a system of n1-1 and n1-2 gets place 1. Whatever is not found gets place 2, the
  // length of the list, and as the sort is stable, those keep their order among themselves.
  const place = (one: T) => {
    const found = order.findIndex((nid) => [one].flat().some((machine) => machine.nid === nid))
    return found < 0 ? order.length : found
  }
  return list.toSorted((a, b) => place(a) - place(b))
}

serveAlike({ editDeviceNamePost: 'deviceNameUpdate' })
serve({
  getWaterDeviceStatistic({ projectId, ...filter }, call) {
    const { total, deviceStatus } = counts(machinesOf(call, projectId, filter))
    // faults go last: the home shows the fourth state in red
    return { total, deviceStatus: deviceStatus.toSorted((a, b) => Number(a.code === '2') - Number(b.code === '2')) }
  },
  getAllSysDevicesById({ projectId }, call) {
    const machines = machinesOf(call, projectId)
    const names = new Map(buildingFor(call, projectId).systems.map(({ nid, name }) => [nid, name]))
    const systems = [...names.keys()].map((nid) => machines.filter(({ systemId }) => systemId === nid))
    // Systems without a machine of these kinds are dropped, which is why `group[0]` below is sure
    // to exist.
    const filled = systems.filter((group) => group.length)
    return sorted(call, projectId, filled).map((group) => {
      const nid = group[0]!.systemId
      return { nid, name: names.get(nid)!, waterDeviceCardDTOS: group.map((machine) => card(machine, call)) }
    })
  },
  getAllDeviceById: ({ projectId, ...filter }, call) =>
    sorted(call, projectId, machinesOf(call, projectId, filter)).map((machine) => card(machine, call)),
  saveSortRule({ projectId, deviceNids }, call) {
    // Every nid goes through `machineFor` before the order is stored, so one that is refused
    // leaves the old order untouched. The new list replaces the old one whole and may name only
    // some of the machines.
    const order = listed(deviceNids).map((nid) => machineFor(call, nid, projectId).nid)
    if (!order.length) refuse(say(call, 'No device is chosen', '没有选中设备'))
    keptBy(call).set(siteOf(call, projectId).id, order)
    return true
  },
  queryProjectDevciceNameList: ({ projectId }, call) => machinesOf(call, projectId).map(({ name }) => name),
  getDeviceDetailByNid({ deviceNid }, call) {
    const machine = machineFor(call, deviceNid)
    // Read once and handed to both the card and the tiles, so that the two halves of the answer
    // show the same moment.
    const values = valuesNow(machine)
    const { type, installed } = machine
    const zone = zoneOf(machine)
    const row = card(machine, call, values)
    return {
      ...row,
      sn: serialOf(machine),
      gatewaySn: gatewayOf(machine),
      deviceType: type.code,
      deviceTypeName: call.language === 'cn' ? type.cn : type.name,
      productModel: type.plate,
      cardParamsDown: params(machine, values, 'down', call),
      targetTemp: { value: row.cardParamsUp.find(({ pointKey }) => pointKey === 'target_temp')?.value },
      stringLastOnlineTime: localText(lastHeard(machine), zone),
      stringCreateTime: localText(installed, zone),
    }
  },
  getDevicePropertyListByNid: ({ nid }, call) => properties(call, nid),
  getRealtimeCollect({ nid }, call) {
    // The result follows the order in which favourites were kept. One that the machine does not
    // report now is skipped here but stays kept.
    const all = properties(call, nid)
    return (keptBy(call).get(nid) ?? []).flatMap((name) => all.find(({ title }) => title.en === name) ?? [])
  },
  addRealtimeCollect: (ask, call) => collect(call, ask, true),
  cancelRealtimeCollect: (ask, call) => collect(call, ask, false),
  getHistoryParamsList: ({ nidArray }, call) =>
    Object.fromEntries(
      listed(nidArray).map((nid) => [nid, properties(call, nid).filter(({ type }) => type === 'number')]),
    ),
})

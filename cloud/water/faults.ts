/*
 * Lists, counts and describes the faults of machines, and takes orders for their repair. Faults
 * travel as pairs of machine and fault: `active` and `cleared` collect them, `ordered` sorts them
 * and `row` turns them into what pages show. For an order, `troubles` gathers what nobody has
 * reported yet and `waiting` what an earlier order, not yet received, already says. Opening a
 * fault's detail marks it as read for that person, which takes it off their unread list.
 */
import type { ChillerFault } from '../../src/api/calls/chiller'
import type { Machine } from '../building/chiller'
import { isActive, lasted, readBy } from '../building/faults'
import { nidIn, orderFor, sendOrder, stageOf } from '../building/repairs'
import { buildingOf, faultOf } from '../building/units'
import type { Fault } from '../model/wear'
import { localText, now } from '../core/clock'
import { paged, refuse, say, serve, type Call } from '../core/serve'
import { formOf } from '../faults/service'
import { siteByCode, siteOf } from '../projects'
import { advice } from './advice'
import { dayStart, ordersAbout, placeOf, zoneOf } from './course'
import { dayIn } from './history'
import { listed, machineFor, machinesByCode, machinesOf } from './find'
import { serialOf } from './devices'
import { isBusy, isOpen, warningsOf } from './warnings'

type Failure = [machine: Machine, fault: Fault]
/**
 * An offline machine contributes nothing, as its present state is not known; any other gives at
 * most one pair.
 */
const active = (machines: readonly Machine[]): Failure[] =>
  machines.flatMap((machine) => {
    const fault = machine.offline ? undefined : faultOf(machine)
    return fault ? [[machine, fault]] : []
  })

/** The faults that are over and began in a period, the newest first. */
function cleared(call: Call, machines: readonly Machine[], start?: string, end?: string): Failure[] {
  // Dates are days in the machine's own zone, so the limits are worked out per machine. The end
  // day counts in full: its limit is the start of the next day less one millisecond. The span is
  // then cut to the time between installation and now, which also covers a missing start.
  return machines.flatMap((machine) => {
    const zone = zoneOf(machine)
    const from = start ? dayStart(dayIn(call, start), zone) : 0
    const to = end ? dayStart(dayIn(call, end) + 1, zone) - 1 : now()
    const faults = machine.wear.between(Math.max(from, machine.installed), Math.min(to, now()))
    // Faults still going on are dropped, so joining this list with `active` shows none twice.
    return faults.filter((fault) => !isActive(fault)).map((fault): Failure => [machine, fault])
  })
}

/**
 * The fields a caller may sort by. Status counts as 1 while active and 0 when over, so descending
 * order puts active faults first.
 */
const FIELDS: Record<string, (fault: Fault) => number> = {
  start_time: ({ since }) => since,
  fault_status: (fault) => Number(isActive(fault)),
}
type Orders = readonly { field: string; asc: boolean }[]
function ordered(failures: Failure[], orders?: Orders): Failure[] {
  // Takes a list of rules, a single rule or none. Without rules each comparison gives 0 and the
  // faults stay in the order in which they were collected.
  const rules = [orders ?? []].flat().map(({ field, asc }) => {
    // `Object.hasOwn` keeps inherited names such as "toString" from passing as a field.
    const value = Object.hasOwn(FIELDS, field) ? FIELDS[field]! : refuse(`Unknown field: ${field}`)
    return ([, a]: Failure, [, b]: Failure) => (asc ? value(a) - value(b) : value(b) - value(a))
  })
  // The first rule that tells two faults apart decides; later ones only break ties. The array is
  // sorted in place, so callers have to pass one of their own making.
  return failures.sort((a, b) => rules.reduce((found, rule) => found || rule(a, b), 0))
}

/**
 * Takes the call first, so that `row(call)` can be handed to `map` and `paged` as it is.
 */
const row =
  (call: Call) =>
  ([machine, fault]: Failure): ChillerFault => ({
    id: fault.id,
    faultId: fault.id,
    nid: machine.nid,
    deviceName: machine.name,
    errorCode: fault.code,
    faultName: say(call, fault.name, fault.cn),
    faultLevel: Number(fault.level) as ChillerFault['faultLevel'],
    status: isActive(fault) ? 1 : 0,
    startTime: localText(fault.since, zoneOf(machine)),
  })

/** The ids of all faults and warnings of a machine for which nobody has ordered a repair. */
function troubles(machine: Machine): string[] {
  const building = placeOf(machine)
  // A fault already covered by an order is left out, so reporting the machine again does not
  // repeat it.
  const faults = active([machine]).flatMap(([, { id }]) => (orderFor(building, id) ? [] : id))
  return [...faults, ...warningsOf(machine).flatMap((one) => (isOpen(one) ? one.id : []))]
}
/** What an order that nobody has received yet says about a machine: a new one takes its place. */
const waiting = (machine: Machine) =>
  ordersAbout(machine)
    .filter((order) => stageOf(order) === 'sent')
    .flatMap(({ faultIds }) => faultIds.filter((id) => nidIn(id) === machine.nid))

/** Scores for the advice on a fault, by code and person. */
const scores = new Map<string, number>()

serve({
  getDevicesFaultByPage(ask, call) {
    const machines = machinesOf(call, ask.projectId, ask)
    // A status that is missing or 0 means faults that are over. The period applies only to those;
    // active faults are listed whenever they began.
    const found = Number(ask.status) ? active(machines) : cleared(call, machines, ask.startTime, ask.endTime)
    return paged(ordered(found, ask.orders), ask, row(call))
  },
  getDeviceAllFault(ask, call) {
    const machine = [machineFor(call, ask.deviceNid, ask.projectId)]
    return paged(ordered([...active(machine), ...cleared(call, machine)], ask.orders), ask, row(call))
  },
  getFaultStatistics(ask, call) {
    const machines = machinesOf(call, ask.projectId, ask)
    // The same choice as in `getDevicesFaultByPage`, so the totals match the list for the same
    // filter.
    const found = Number(ask.status) ? active(machines) : cleared(call, machines, ask.startTime, ask.endTime)
    const many = (level: string) => found.filter(([, fault]) => fault.level === level).length
    return { seriousTotal: many('1'), generalTotal: many('2'), slightTotal: many('3') }
  },
  getFaultDetail({ id, deviceNid }, call) {
    const machine = machineFor(call, deviceNid)
    const { type, family } = machine
    // The search covers only this machine's own history, so the id of another machine's fault ends
    // in 404 and is not marked as read.
    const fault = machine.wear.find(String(id)) ?? refuse(say(call, 'There is no such fault', '故障不存在'), 404)
    readBy(call.person).add(fault.id)
    const [what, why] = advice[fault.code]!
    // Repair is offered below only while the fault is active, no order covers it and the machine
    // is not busy.
    const isMaintain = !!orderFor(placeOf(machine), fault.id)
    const shown = row(call)([machine, fault])
    return {
      ...shown,
      timeStamp: shown.startTime,
      duration: lasted(call, fault),
      isMaintain,
      isSupportMaintain: isActive(fault) && !isMaintain && !isBusy(machine),
      faultDesc: say(call, ...what),
      faultReason: say(call, ...why),
      sysType: family.id,
      deviceType: type.code,
    }
  },
  postErrorCodeAdviceScore({ errorCode, score }, call) {
    if (!Object.hasOwn(advice, errorCode)) refuse(say(call, 'There is no such fault', '故障不存在'), 404)
    // `includes` compares strictly: 4.5 or the text "5" is refused.
    if (![1, 2, 3, 4, 5].includes(score)) refuse(say(call, 'Choose one to five stars', '请选择1至5星'))
    // Code and person form the key, so scoring again replaces the earlier score.
    scores.set(`${errorCode} ${call.person.id}`, score)
    return true
  },
  /** once somebody has reported a fault, it is no news for anybody */
  getWaterFaultUnread: ({ projectId, ...filter }, call) =>
    ordered(active(machinesOf(call, projectId, filter)), [{ field: 'start_time', asc: false }])
      .filter(([machine, { id }]) => !readBy(call.person).has(id) && !orderFor(placeOf(machine), id))
      .map(row(call)),
  /** projects with such machines can order their repair */
  getIsSupportRepair: ({ projectCode }, call) => machinesByCode(call, projectCode).length > 0,
  getRepairDeviceInfo: ({ projectCode, ...filter }, call) =>
    machinesOf(call, siteByCode(call, projectCode).id, filter)
      .filter((machine) => !isBusy(machine) && troubles(machine).length)
      .map((machine) => ({ nid: machine.nid, name: machine.name, sn: serialOf(machine) })),
  postCreateRepairOrder({ projectId, nids, ...contact }, call) {
    const form = formOf(call, contact)
    const building = buildingOf(siteOf(call, projectId))
    // The set removes repeated nids; otherwise a machine named twice would put its faults into the
    // order twice.
    const machines = [...new Set(listed(nids))].map((nid) => machineFor(call, nid, projectId))
    if (!machines.length) refuse(say(call, 'No device is chosen', '没有选中设备'))
    // A busy machine is accepted only while its order is still waiting. One that is further along
    // refuses the whole request, before anything is sent.
    const busy = machines.find((machine) => isBusy(machine) && !waiting(machine).length)
    if (busy) refuse(say(call, `${busy.name} has been reported already`, `${busy.name}已报修`))
    // an order can also be about a machine with which the cloud finds nothing wrong
    const ids = machines.flatMap((machine) => {
      // The ids of the waiting order are carried over, since the new one takes its place and would
      // otherwise lose them. With nothing found, an id is made from the nid and the present time;
      // its prefix `d-` makes `wearOf` count all parts as renewed once the order is done.
      const found = [...waiting(machine), ...troubles(machine)]
      return found.length ? found : [`d-${machine.nid}-${now()}`]
    })
    // One order covers all the chosen machines.
    sendOrder(building, ids, form)
    return true
  },
})

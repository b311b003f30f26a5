/*
 * Holds a table that leads from the name of a call to the places where somebody sets it off, with
 * what a test needs to get there and to disturb it. The test in deeds.test.ts first awaits query,
 * whose result becomes the address, then follows opens and taps the last piece that fits button.
 * It runs theirs before that tap or while the question is open, depending on asks and on what the
 * endpoint removes. The helpers at the top are spread into the entries, so a change to one of them
 * reaches all deeds that share it.
 */
import type { EndpointName } from '@/api/endpoints'
import type { KindId } from '@/config/kinds'
import type { Route } from '@/config/pages'
import type { Data } from '../../cloud/asked'
import type { Building } from '../../cloud/model/machines'
import { sendOrder } from '../../cloud/building/repairs'
import { now } from '../../cloud/core/clock'
import { timetableOf } from '../../cloud/schedules/timetable'

/**
 * The second argument may be left out, as templates does when it lists what is stored.
 */
type Tell = (name: EndpointName, ask?: unknown) => Promise<Data>
/**
 * An entry with theirs has to show the notice of a change and send nothing at the first consent;
 * without theirs that check is skipped. The kind must be among PEOPLE, because the test looks it
 * up without a fallback.
 */
interface Deed {
  of: KindId
  page: Route
  /** what its address says; it may first store something */
  query?: (building: Building, tell: Tell) => unknown
  /** leads to the button on this page */
  opens?: RegExp
  /** what does it; usually "Delete" */
  button?: { selector: string; words?: RegExp }
  /** there is a question in any case, as before whatever is deleted */
  asks?: true
  /** it commands machines, and leaves the record as it is */
  runs?: true
  /** makes something else of the record, so that its words change; missing where nobody can */
  theirs?(building: Building, tell: Tell): unknown
}

/**
 * Gives the timetable's own list, so what is written to its members changes the building itself,
 * without any call.
 */
const plans = (building: Building) => timetableOf(building).list
/**
 * Renames every schedule by its position, the first to "Theirs 0" and the second to "Theirs 1". As
 * none is spared, it does not matter which one the tapped button belongs to.
 */
const schedules = {
  theirs: (building: Building) => plans(building).forEach((one, i) => (one.name = `Theirs ${i}`)),
}
/**
 * Needs at least one schedule in the building, since the first one is taken unchecked.
 */
const aPlan = (building: Building) => ({ id: plans(building)[0]!.id, mode: 'view' })
/**
 * Without words the test accepts any switch that has some text, and taps the last of them. The
 * page for creating a schedule therefore names its own pattern instead.
 */
const SWITCH = { selector: '[role=switch]' }
const groups = {
  theirs: ({ groups: all }: Building) => [...all.values()].forEach((one) => (one.name = `Theirs ${one.id}`)),
}
/**
 * Goes through calls rather than writing to the building, one update after the other. Entries
 * marked isAll keep their names. The new name ends in the last digit of the id, so 1203 becomes
 * "Theirs 3", and ids with the same last digit get the same name.
 */
const shortcuts = {
  async theirs({ site: { id: projectId } }: Building, tell: Tell) {
    for (const { id, isAll } of await tell('postQuickControlList', { projectId }))
      if (!isAll) await tell('postQuickControlUpdate', { id, projectId, name: `Theirs ${id % 10}` })
  },
}
const words = { levelOne: 'Site', levelTwo: 'Hall', levelThree: 'Room' }
/**
 * Used as it stands for removing a template, and with another button for making it the default.
 * The const assertion keeps the kind and the page as literal types, which Deed demands.
 */
const templates = {
  of: 'zef',
  page: 'pages/user/setting/group-template/index',
  query: (_: Building, tell: Tell) => tell('addGroupListTemplate', { ...words, templateName: 'Own' }),
  // Finds the template by the name that query gave it, so both must say "Own". Only levelOne
  // changes, from "Site" to "Pier"; the spread sends the other fields back as they were.
  async theirs(_: Building, tell: Tell) {
    const own = (await tell('getGroupListTemplate')).find((one: Data) => one.templateName === 'Own')
    await tell('updateGroupTemplate', { ...own, levelOne: 'Pier' })
  },
} as const

/** For every call that does something by a stored record: where people do it, and how others can change the record. */
export const DEEDS: Partial<Record<EndpointName, readonly Deed[]>> = {
  postQuickControlAction: [
    {
      of: 'zef',
      page: 'pages/zef/index',
      button: { selector: 'button', words: /^Lunch break/ },
      asks: true,
      runs: true,
      ...shortcuts,
    },
  ],
  postQuickControlDelete: [{ of: 'zef', page: 'pages/shortcuts/index', ...shortcuts }],
  enableSchedule: [
    { of: 'zef', page: 'pages/zef-schedule/index', button: SWITCH, ...schedules },
    { of: 'zef', page: 'pages/schedule/home/index', button: SWITCH, ...schedules },
    {
      of: 'zef',
      page: 'pages/schedule/create/index',
      query: aPlan,
      button: { selector: '[role=switch]', words: /^Schedule/ },
      ...schedules,
    },
    { of: 'zir', page: 'pages/zir-schedule/index', button: SWITCH, ...schedules },
  ],
  enableScheduleTask: [
    { of: 'zef', page: 'pages/zef-schedule-detail/index', query: aPlan, button: SWITCH, ...schedules },
  ],
  enableScheduleFCU: [{ of: 'fengjipanguan', page: 'pages/fcu/schedule/index', button: SWITCH, ...schedules }],
  enableScheduleTaskFCU: [
    { of: 'fengjipanguan', page: 'pages/fcu/schedule-detail/index', query: aPlan, button: SWITCH, ...schedules },
  ],
  postSchduleEnableSchedule: [{ of: 'heatPump', page: 'pages/heatPump-schedule/index', button: SWITCH, ...schedules }],
  postScheduleEnableScheduleTask: [
    { of: 'heatPump', page: 'pages/heatPump-schedule/create/index', query: aPlan, button: SWITCH, ...schedules },
  ],
  calendarDelete: [
    { of: 'zef', page: 'pages/zef-schedule/index', ...schedules },
    { of: 'zef', page: 'pages/schedule/home/index', ...schedules },
  ],
  calendarDeleteFCU: [{ of: 'fengjipanguan', page: 'pages/fcu/schedule/index', ...schedules }],
  postScheduleDeletes: [{ of: 'heatPump', page: 'pages/heatPump-schedule/index', ...schedules }],
  deleteGroup: [{ of: 'zef', page: 'pages/zef-group/index', ...groups }],
  deleteGroupFCU: [{ of: 'fengjipanguan', page: 'pages/fcu/group/index', opens: /^Edit /, ...groups }],
  deleteHeatpumpArea: [{ of: 'heatPump', page: 'pages/heatPumpDevice/group/index', opens: /^Edit /, ...groups }],
  setDefaultTmp: [{ ...templates, button: { selector: '[role=radio]', words: /^Own/ } }],
  removeGroupListTemplate: [templates],
  postRoleDelete: [
    {
      of: 'zef',
      page: 'pages/manage-role/index',
      // Skips the roles marked sysDefault and names the others by the last character of their id:
      // "t1-3" becomes "Theirs 3".
      async theirs(_, tell) {
        const list = await tell('postRoleList', { appId: 'zef' })
        for (const one of list)
          if (!one.sysDefault) await tell('postRoleUpdate', { ...one, roleName: `Theirs ${one.roleId.at(-1)}` })
      },
    },
  ],
  postAuthorityDeleteUserFromRole: [
    {
      of: 'zef',
      page: 'pages/permission/index',
      opens: /^Floor colleague/,
      button: { selector: 'button', words: /^Remove/ },
    },
  ],
  deleteDeviceBySn: [
    {
      of: 'zef',
      page: 'pages/project-list/gateway-list',
      // Looks up a gateway and adds it to the project before the page opens. The lookup has to
      // find one, as the first result is read without a check. Its fields are sent on under other
      // names: gatewaySn as deviceSn and nid as deviceNid.
      async query({ site: { id: projectId } }, tell) {
        const [one] = await tell('getUnArchivedGateway', { accurateGatewaySn: 'VG26A' })
        const deviceList = [{ deviceSn: one.gatewaySn, deviceNid: one.nid, sysId: one.sysId }]
        await tell('addDeviceBySn', { projectId, deviceList })
        return { projectId }
      },
      // A Map keeps the order of insertion, so this takes out the unit that was put in last.
      theirs: ({ units }) => units.delete([...units.keys()].at(-1)!),
    },
  ],
  deleteMember: [
    {
      of: 'zef',
      page: 'pages/user/afterSaleHelper/index',
      query: ({ site: { code: projectCode } }, tell) =>
        tell('addMember', [{ projectCode, tellName: 'Ann', tellPhone: '13800000009' }]),
      // Turns every contact of the project into Ben with another number, including the Ann whom
      // query has just stored. The spread carries over the remaining fields of each record.
      async theirs({ site: { code: projectCode } }, tell) {
        for (const one of await tell('getAllMemberList', { projectCode }))
          await tell('editMember', [{ ...one, projectCode, tellName: 'Ben', tellPhone: '13800000008' }])
      },
    },
  ],
  cancelLiftRepair: [
    {
      of: 'lift',
      page: 'pages/lift/service/index',
      // Stores the order directly in the building and returns nothing, so there are no values for
      // the address. Both the order and its visit are dated by the simulated clock, which the page
      // runs under too.
      query(building) {
        const visit = [now(), now() + 3_600_000] as const
        sendOrder(building, [], { liftName: 'Lift 1', name: 'Ann' }, now(), visit)
      },
      button: { selector: 'button', words: /^Cancel service/ },
    },
  ],
  deleteSystemFault: [{ of: 'zef', page: 'pages/zef-event/index', opens: /^System messages/ }],
  deleteSystemFaultFCU: [{ of: 'fengjipanguan', page: 'pages/fcu/event/index', opens: /^System messages/ }],
}

/*
 * Lists, for each call that replaces a stored record, the forms that send it and the way to them.
 * An entry's query prepares the record through calls to the cloud and returns the values for the
 * address; opens then names the buttons on the page in the order they are needed. Where gone is
 * given, it tells how the same record can vanish while somebody edits it. The small functions
 * before the table serve entries that need the same record or the same deletion.
 */
import type { EndpointName } from '@/api/endpoints'
import type { KindId } from '@/config/kinds'
import type { Route } from '@/config/pages'
import type { Data } from '../../cloud/asked'
import type { Building } from '../../cloud/model/machines'
import { timetableOf } from '../../cloud/schedules/timetable'

type Query = Record<string, unknown>
type Tell = (name: EndpointName, ask: unknown) => Promise<Data>
/**
 * The three parts of gone belong together: for a schedule sent with id 7, calendarDelete is asked
 * with [7], and scheduleAdd is the call that stores it again.
 */
interface Form {
  of: KindId
  /** another project than usual */
  site?: string
  page: Route
  /** what its address says; it may first store something to be changed */
  query?: (building: Building, tell: Tell) => Query | Promise<Query>
  /** the buttons that lead to it on this page */
  opens?: readonly RegExp[]
  /** how a colleague deletes the record, and what stores it anew */
  gone?: readonly [by: EndpointName, ask: (sent: Data) => unknown, anew: EndpointName]
}

/**
 * Takes the first schedule unchecked, so the building needs one. The mode is "edit", unlike the
 * "view" that the deeds open.
 */
const firstPlan = (building: Building) => ({ id: timetableOf(building).list[0]!.id, mode: 'edit' })
/**
 * Takes the first shortcut not marked isAll, the same mark that the deeds pass over when they
 * rename. There has to be one, or reading its id throws.
 */
const shortcut = async ({ site: { id: projectId } }: Building, tell: Tell) => {
  const list = await tell('postQuickControlList', { projectId })
  return { id: list.find((one: Data) => !one.isAll).id, mode: 'edit' }
}
/**
 * The inner parentheses matter: the answer is awaited first, and only then is its first account
 * read. An empty answer would throw here.
 */
const account = async ({ site }: Building, tell: Tell) => ({
  consNo: (await tell('getProjectConsInfo', { projectCode: site.code }))[0].consNo,
})
/**
 * Builds the gone of records that are deleted by a plain list of ids; the id comes from what the
 * form has sent. Roles, templates and contacts are deleted by an object instead and write out
 * their own. The const assertion makes this a tuple of three, as Form requires.
 */
const byIds = (by: EndpointName, anew: EndpointName) => [by, ({ id }: Data) => [id], anew] as const
const shortcutGone = byIds('postQuickControlDelete', 'postQuickControlAdd')
/** For every call that puts something in the place of what was stored: the forms that send it. */
export const FORMS: Partial<Record<EndpointName, readonly Form[]>> = {
  postRoleUpdate: [
    {
      of: 'zef',
      page: 'pages/manage-role/index',
      opens: [/^Edit the role/],
      gone: ['postRoleDelete', ({ roleId }) => ({ roleId }), 'postRoleCreate'],
    },
  ],
  postMenuPermissionUpdate: [
    {
      of: 'zef',
      page: 'pages/member-manage/index',
      // Stores the menu ids 0 to 19 for the role before the form opens, and names that same role
      // in the address. The two role ids have to stay equal, or the form would show a role that
      // was not prepared.
      async query(_, tell) {
        await tell('postMenuPermissionUpdate', { ownId: 't1-3', menuIds: Array.from({ length: 20 }, (_, i) => i) })
        return { mode: 'permission', roleId: 't1-3' }
      },
    },
  ],
  postAuthorityUpdateUserAndDevice: [
    {
      of: 'zef',
      page: 'pages/member-manage/index',
      // Searches the members of one role for the first that is marked isEditable, and passes on
      // both its id and its name. The role in the address is the one searched.
      async query({ site }, tell) {
        const ask = { projectId: site.id, roleId: 't1-3', userName: '' }
        const { id, userName } = (await tell('postMembersPage', ask)).find((one: Data) => one.isEditable)
        return { mode: 'devices3', id, userName, roleId: 't1-3' }
      },
    },
  ],
  updateGroupTemplate: [
    {
      of: 'zef',
      page: 'pages/user/setting/group-template/index',
      // The inner call runs first: its answer is the new template's id, which the outer call makes
      // the default. No values are needed in the address, hence the empty result.
      async query(_, tell) {
        const words = { templateName: 'Own', levelOne: 'Site', levelTwo: 'Hall', levelThree: 'Room' }
        await tell('setDefaultTmp', { id: await tell('addGroupListTemplate', words) })
        return {}
      },
      opens: [/^Edit$/],
      gone: ['removeGroupListTemplate', ({ id }) => ({ id }), 'addGroupListTemplate'],
    },
  ],
  updateDeviceFaultContact: [
    {
      of: 'zef',
      page: 'pages/project-list/add-user',
      // Stores two contacts, Ann and Ben, in a single call, since the call takes the whole list.
      // The project goes by its code there, but by its id in the address.
      async query({ site }, tell) {
        const contact = (userName: string) => ({
          userName,
          email: `${userName}@velacor.example`,
          emailSendMode: 'auto',
        })
        const list = ['Ann', 'Ben'].map(contact)
        await tell('updateDeviceFaultContact', { code: site.code, deviceFaultContactList: list })
        return { projectId: site.id }
      },
    },
  ],
  editMember: [
    {
      of: 'zef',
      page: 'pages/user/afterSaleHelper/index',
      // The form needs a contact to edit, so one is added first. Its call sends a list, which is
      // why gone takes the id from the first element and not from the data itself.
      async query({ site }, tell) {
        await tell('addMember', [{ projectCode: site.code, tellName: 'Ann', tellPhone: '13800000009' }])
        return {}
      },
      opens: [/^Edit contact/],
      gone: ['deleteMember', ([{ id }]) => ({ id }), 'addMember'],
    },
  ],
  modifyEnergySaveModules: [{ of: 'zef', page: 'pages/zef-nh-setting/index', opens: [/^Edit$/] }],
  updateElectricityPrice: [{ of: 'zef', page: 'pages/zef-energy-waste/index', opens: [/price/] }],
  updateNotifyUser: [
    {
      of: 'zef',
      site: '1002',
      page: 'pages/notification/index',
      // Collects the ids of all listed users and stores them as those to be notified, so the form
      // opens with everybody chosen. The field is called userId but holds a list.
      async query({ site: { code: projectCode } }, tell) {
        const userId = (await tell('listUser', { projectCode })).map((one: Data) => one.userId)
        await tell('updateNotifyUser', { projectCode, userId })
        return {}
      },
    },
  ],
  updateContractedDevice: [
    { of: 'zef', site: '1002', page: 'pages/virtual-factory/group/index', query: account, opens: [/^Floor 1 \(/] },
    { of: 'zef', site: '1002', page: 'pages/response-device/response-item', query: account },
  ],
  scheduleUpdate: [
    {
      of: 'zef',
      page: 'pages/zef-schedule-detail/index',
      query: firstPlan,
      gone: byIds('calendarDelete', 'scheduleAdd'),
    },
    {
      of: 'zef',
      page: 'pages/schedule/step/index',
      query: firstPlan,
      gone: byIds('calendarDelete', 'scheduleAdd'),
    },
    {
      of: 'zir',
      page: 'pages/zir-schedule-detail/index',
      query: firstPlan,
      gone: byIds('calendarDelete', 'scheduleAdd'),
    },
  ],
  scheduleUpdateFCU: [
    {
      of: 'fengjipanguan',
      page: 'pages/fcu/schedule-detail/index',
      query: firstPlan,
      gone: byIds('calendarDelete', 'scheduleAddFCU'),
    },
  ],
  postHPSchduleUpdate: [
    {
      of: 'heatPump',
      page: 'pages/heatPump-schedule/create/index',
      query: firstPlan,
      gone: byIds('calendarDelete', 'postScheduleAdd'),
    },
    {
      of: 'heatPump',
      page: 'pages/heatPump-schedule-detail/index',
      query: firstPlan,
      gone: byIds('calendarDelete', 'postScheduleAdd'),
    },
  ],
  postQuickControlUpdate: [
    { of: 'zef', page: 'pages/shortcuts-detail/create/index', query: shortcut, gone: shortcutGone },
    { of: 'zef', page: 'pages/shortcuts-detail/index', query: shortcut, gone: shortcutGone },
  ],
  postEditNotifyFreq: [{ of: 'heatPump', page: 'pages/heatpump-fault-notify/index', opens: [/^Fault code level/] }],
  deviceNameUpdate: [{ of: 'zef', page: 'pages/device/features/index', opens: [/^Device name/] }],
  app_deivceReName: [
    { of: 'zef', page: 'pages/zef-topology/index', opens: [/^Meeting/, /^Edit name/] },
    { of: 'fengjipanguan', page: 'pages/fcu/topology/index', opens: [/^Meeting/, /^Edit name/] },
  ],
  deviceNameUpdateFCU: [{ of: 'fengjipanguan', page: 'pages/fcu/device-info/index', opens: [/^Device name/] }],
  heatpumpNameUpdate: [
    { of: 'heatPump', page: 'pages/heatPumpDevice/features/index', opens: [/^Device info/, /^Device name/] },
  ],
  editDeviceNamePost: [
    { of: 'water', page: 'pages/water/device-detail/index', opens: [/^Device info/, /^Device name/] },
  ],
  app_editGroup: [{ of: 'zef', page: 'pages/zef-group/index', opens: [/^Edit /] }],
  app_editGroupFCU: [{ of: 'fengjipanguan', page: 'pages/fcu/group/index', opens: [/^Edit /, /^Edit$/] }],
  updateHeatpumpArea: [{ of: 'heatPump', page: 'pages/heatPumpDevice/group/index', opens: [/^Edit /, /^Modify$/] }],
}

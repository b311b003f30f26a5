/*
 * Finds, for each endpoint that no password or code opens, one question that `OWNER` gets
 * answered, so that tests can ask it again as somebody else. `findQuestions` runs first: it
 * uploads a picture, lets `begin` seed the world, fills `places` with candidate ids and values
 * from answers, then tries combinations until one succeeds or the name lands in `silent`. A
 * `Question` keeps the ingredients, not the record; `put` builds the record anew from them and the
 * current `prepared`. Stored questions therefore still fit after another `begin`, which seeds
 * again and replaces `prepared`.
 */
import { endpoints, type EndpointName } from '../src/api/endpoints'
import { asked, type Data } from './asked'
import { buildingOf } from './building/units'
import { receive } from './certification'
import { setClock } from './core/clock'
import type { Site } from './model/machines'
import { tenants, type Person } from './people'
import { sites } from './projects'
import { seed } from './seed'

/**
 * For tests that ask every endpoint: finds a question that makes sense for each, by trying as somebody who may do
 * everything.
 */

/** Splits the devices of each project between people of the tests who reach only some of them. */
export const inPart = (nid: string) => /[05]$/.test(nid)
/**
 * The exact opposite of `inPart`, so a device is on one side and never on both: `n1001-5` and
 * `n1001-10` are in the part, `n1001-41` is in the rest.
 */
export const inRest = (nid: string) => !inPart(nid)

/** At this moment a new task of the power plant waits for an answer. */
export const NOW = Date.parse('2026-12-15T14:40+01:00')
/** the type of project that the app sends with each call */
const TYPES = {
  ...{ zef: '129', zir: 'zir', heatPump: '203', water: '201', 'air-compressor': '299', lift: '100' },
  fengjipanguan: 'fengjipanguan',
}
/** A project of each kind, in the same state each time. */
export async function begin(): Promise<Site[]> {
  setClock(NOW, 0)
  seed()
  // A map keeps the order of insertion and `find` below takes the first match, so leaving these
  // names out decides which project stands for its kind.
  const ours = [...sites.values()].filter(
    ({ tenantId, name }) => tenantId === 't1' && !/Tower, |Messe Nord, /.test(name),
  )
  const found = Object.keys(TYPES).map((wanted) => ours.find(({ kind }) => kind === wanted)!)
  found.forEach(buildingOf) // what has happened in them before depends on the moment at which they are made
  await prepare(found)
  return found
}

/**
 * A key that is present with the value undefined has a meaning: `question` tests with `in`, so
 * such a field stays empty instead of being worked out from its name.
 */
export type Fields = Record<string, unknown>
/** Fields for questions about something that `prepare` has to do first. */
let prepared: Partial<Record<EndpointName, Fields>> = {}
/**
 * Name of the uploaded file. `findQuestions` sets it before its first `begin`, because `prepare`
 * copies it into the question for `verifyTenant`.
 */
let picture = ''
/**
 * Does as `OWNER` what some questions presuppose, such as ordering the repair that
 * `cancelLiftRepair` cancels, and keeps the resulting ids in `prepared`. It has to run after each
 * seeding, since those ids belong to the world in which they were made.
 */
async function prepare(found: readonly Site[]) {
  const at = (kind: Site['kind']) => found.find((site) => site.kind === kind)!
  const [rooms, coils, pumps] = [at('zef'), at('fengjipanguan'), at('heatPump')]
  const [chillers, lifts] = [at('water'), at('lift')]
  // A refusal throws here with the name of the endpoint. Otherwise an undefined id would travel
  // into `prepared` and show up much later as a question nobody understands.
  const said = async (name: EndpointName, record: unknown): Promise<Data> => {
    const { data, errorMsg } = await asked(name, record, OWNER)
    if (errorMsg) throw new Error(`${name}: ${errorMsg}`)
    return data
  }
  const groupIn = (site: Site) => [...buildingOf(site).groups.keys()][0]
  // Takes devices of the rest only, so what is prepared with them lies outside the reach of
  // somebody who holds just the devices of `inPart`.
  const unitsIn = (site: Site) => [...buildingOf(site).units.values()].filter(({ nid }) => inRest(nid))
  const failing = (site: Site) => unitsIn(site).filter(({ wear }) => wear.now())

  // These two calls happen at 14:35 and the clock then returns to 14:40, so the batch command is
  // five minutes old when the questions are asked.
  setClock(NOW - 5 * 60_000)
  await said('postChillerSendControlAuth', { projectCode: chillers.code })
  // The third argument of the callback is the filtered array itself, so `first` is its first unit
  // and the batch holds units of one type.
  const alike = unitsIn(pumps).filter(({ type }, _i, [first]) => type === first!.type)
  const nidList = alike.map(({ nid }) => nid)
  const actionTaskId = await said('sendBatchControl', { projectId: pumps.id, nidList, controls: off })
  setClock(NOW)

  const words = { templateName: 'Ours', levelOne: 'House', levelTwo: 'Floor' }
  // The template is stored as `Ours`, but the later spread makes the kept record say `Taken`, so
  // the question for `updateGroupTemplate` really asks for a different name.
  const template = { id: await said('addGroupListTemplate', words), ...words, templateName: 'Taken' }
  const contact = { projectCode: rooms.code, tellName: 'Kim', tellPhone: '13900000000' }
  await said('addMember', [contact])
  // Another serial number than in `SPECIAL.addDeviceBySn`: this gateway is there to be deleted,
  // while that one is still to be added.
  const gateway = { projectId: rooms.id, deviceList: [{ deviceSn: 'VG26A10002' }] }
  await said('addDeviceBySn', gateway)
  const liftName = unitsIn(lifts)[0]!.name
  // `said` sends a plain object, so nothing is filled in from `USUAL`; the contact fields have to
  // be spread in by hand.
  await said('liftServiceOrder', { ...SPECIAL.liftServiceOrder, ...CONTACT, projectCode: lifts.code, liftName })
  const [order] = await said('getLiftRepairList', { projectCode: lifts.code })
  tenants.get('t1')!.verification = 0
  const deviceNid = unitsIn(chillers).find(({ offline }) => !offline)!.nid
  const { gatewaySn } = await said('getDeviceDetailByNid', { deviceNid })
  // Replaced as a whole, so no id of an earlier world survives. The explicit undefined matters:
  // without it `nidList` would match the rule for nids in `question` and become `[nid]`.
  prepared = {
    app_smartRename: { groupId: [groupIn(rooms)] },
    app_smartRenameFCU: { groupId: [groupIn(coils)] },
    deleteHeatpumpArea: { partitionId: groupIn(pumps) },
    postQueryControlCommandPwd: { gatewaySn },
    postSetControlCommandPwd: { gatewaySn, password: 'pier-99' },
    getHistoryDataRequest: { deviceParams: [{ deviceNid, devicePropertyList: GAUGES }] },
    postControlFailReTry: { actionTaskId, nidList: undefined },
    updateGroupTemplate: template,
    removeGroupListTemplate: template,
    deleteMember: { id: `${rooms.id}-1` },
    deleteDeviceBySn: gateway,
    cancelLiftRepair: { id: order.id },
    backupOn: { nid: failing(rooms)[0]!.nid },
    heatPumpRepair_creatRepairOrder: { nids: failing(pumps).map(({ nid }) => nid) },
    verifyTenant: { businessLicense: picture, verificationCode: undefined },
  }
}

/** Endpoints that a password or a code opens, whoever calls. No question has one, so they are left out. */
export const PROVED = /^login|^logoff|^register|^retrieve|^check\w+Code$/
export const all = Object.keys(endpoints) as EndpointName[]
const names = all.filter((name) => !PROVED.test(name))
/** What the app notes by itself (what was read, where somebody was last, how to reach a phone), and what takes a draft. */
const NOTES = /^(save(?!Zef)|read)|SaveRead|ReadReport$|ClientId$|addGuidance$|^visitorLogin|^postChatMessage|Conflict/i
/**
 * Both tests count: an endpoint may be marked as changing nothing and still note something by
 * itself. The answer decides which endpoints `findQuestions` learns from and whether `question`
 * leaves filters empty.
 */
export const reads = (name: EndpointName) => !endpoints[name].changes && !NOTES.test(name)

const off = [{ name: 'onOff', value: '0' }]
const GAUGES = ['Chilled water out']
const CONTACT = { address: 'Here', contactPerson: 'Kim', contactPhone: '13900000000', contactAddress: 'Here' }
/** Values that make sense in every question that has a field of this name. */
const USUAL: Fields = {
  purpose: 'SMS_CODE_LOGIN',
  ...{ controls: off, propertyList: off, isAll: 0, onOff: 'OFF', enable: 0, runTime: '18:00', repeatMode: 1 },
  ...{ scheduleRule: '0 0 0 ? * 1', year: '2026', month: '11', icon: 'icon-制热', pageSize: 3, guidanceCode: 'x' },
  ...{ name: 'Taken', groupName: 'Taken', username: 'Kim', email: 'kim@velacor.example', phone: '13900000000' },
  ...{ ...CONTACT, rejectReason: 'Guests', realName: 'Taken', tenantId: 't1' },
  ...{ tellName: 'Kim', tellPhone: '13900000000', electricityPrice: '1', tempSetting: '26', forgetOffTime: '19:00' },
  ...{ roleId: 't1-3', ownId: 't1-3', excludeRoleId: 't1-2', roleIdList: ['t1-2'], userId: 'u2' },
}
/** Fields that a single endpoint needs otherwise. */
const SPECIAL: Partial<Record<EndpointName, Fields>> = {
  getEnergyListByType: { dateType: 'month' },
  getWasteDetailByType: { wasteType: 'forget' },
  postPowerMonthOrYearStat: { groupType: 'month' },
  postModifyTempOrDevice: { tempType: 'cool' },
  getListDeviceActionByScene: { scene: 'quick' },
  getListDeviceActionFCU: { scene: 'single' },
  getSystemFaultPage: { type: 'device_advent_tips' },
  getSystemFaultPageFCU: { type: 'device_advent_tips' },
  getPageScheduleTask: { type: 1 },
  getPageScheduleTaskFCU: { type: 10 },
  getScheduleTaskListFCU: { type: 10 },
  getFirstTaskTimeFCU: { type: 1 },
  getHistoryData: { propNameList: 'curr_temp' },
  getAreaSelectByLevel: { level: 7 },
  getByCode: { areaCode: '330000' },
  updateSwitchStatus: { notifyType: 'CHILLER_FAULT_NOTIFY', notifyStatus: true },
  updateDeviceIcon: { iconId: '1' },
  updateConfig: { smsNotify: true },
  updateNotifyUser: { userId: [] },
  getDeviceStatistic: { groupQries: undefined, runModeList: undefined, partitionCodeList: undefined },
  getHeatpumpDeviceList: { groupQries: undefined, runModeList: undefined, partitionCodeList: undefined },
  postRealtimeContractStatisticFCU: { groupQries: undefined },
  bonusDetail: {},
  feedbackSubmit: { comfortLevel: '4' },
  modifyStatus: { status: '0' },
  postErrorCodeAdviceScore: { score: 3, starLevel: 3 },
  callLiftTo: { innerCallFloor: '2' },
  addGroup: { levelOne: { groupName: 'Taken' }, levelTwo: null, levelThree: null },
  addDeviceBySn: { deviceList: [{ deviceSn: 'VG26A10001' }] },
  createTenantAndProject: {
    ...{ countryCode: 'DE', areaId: 'DE-1', projectScene: '1010200000', onlyCreateProject: true },
  },
  postReportSubmit: { type: 'energy_saving_monthly_report' },
  postBatchDeviceAction: { scene: 'hp_batch', controlType: 'module' },
  postChillerControl: { controls: [{ name: 'i_stop', value: '1' }], _password: '' },
  addRealtimeCollect: { paramNameList: GAUGES },
  cancelRealtimeCollect: { paramNameList: GAUGES },
  updateDeviceFaultContact: { deviceFaultContactList: [{ userName: 'Kim', email: 'kim@velacor.example' }] },
  liftServiceOrder: {
    ...{ repairType: 'other', locationCode: 'DE', repairPictureFileNames: [], faultId: undefined },
    ...{ prepareStartTime: '2026-12-20 09:00:00', prepareEndTime: '2026-12-20 12:00:00' },
  },
}
/** Fields that are there when an endpoint copies a question with `...`. */
const TOGETHER = [
  ...['projectId', 'name', 'phone', 'address', 'startDate', 'endDate', 'repeatMode', 'scheduleRule'],
  'taskInstructList',
]

/** A project, with what can be asked about in it. */
export interface Place {
  /**
   * Questions take only its id, code and kind, which is why a place found once can serve after
   * later seedings.
   */
  site: Site
  nid: string
  /**
   * Candidates in the order in which they are tried; the first one is also used for the round that
   * learns from answers.
   */
  ids: unknown[]
  /** the values in the answers of its endpoints, by field */
  told: Map<string, unknown[]>
}
export const places: Place[] = []

/**
 * Works out a field at the moment an endpoint reads it, so nobody has to list what each endpoint
 * wants. Copying with `...` or `Object.keys` sees only `fields`; a field outside that list still
 * answers when it is read by name.
 */
function record(valueOf: (field: string) => unknown, fields: readonly string[] = []) {
  return new Proxy<Record<string, unknown>>(
    {},
    {
      get: (_, field) => (typeof field === 'string' ? valueOf(field) : undefined),
      // A proxy must not report a key twice, or the copy throws. For an endpoint ending in `FCU`
      // that gets `TOGETHER`, `projectId` arrives twice, hence the set.
      ownKeys: () => [...new Set(fields)],
      // The target is empty, so the descriptor has to be configurable; a proxy that reports a
      // fixed property its target lacks throws a TypeError.
      getOwnPropertyDescriptor: (_, field) => ({ configurable: true, enumerable: true, value: valueOf(String(field)) }),
    },
  )
}
function question(name: EndpointName, { site, nid, told }: Place, id: unknown, turn: number, about?: Fields) {
  // Later spreads win: `about` from the caller beats `prepared`, which beats `SPECIAL`.
  const [special, looks]: [Fields, boolean] = [{ ...SPECIAL[name], ...prepared[name], ...about }, reads(name)]
  // The first rule that matches decides, so the order counts. `projectId` and `tenantId` end in
  // `id` too, but are answered before the general rule for ids; `nidList` becomes `[nid]` before
  // the rule for lists could make a record of it.
  const value = (field: string): unknown => {
    if (field in special) return special[field]
    if (field === 'param') return JSON.stringify({ projectId: site.id, startDate: '2026-11-01', endDate: '2026-11-01' })
    if (looks && /name$|type$/i.test(field)) return undefined // it would filter the list
    if (field === 'projectId') return site.id
    if (/^(projectCode|code)$/.test(field)) return site.code
    if (field in USUAL) return USUAL[field]
    if (/nid/i.test(field)) return /s$|list$|array$/i.test(field) ? [nid] : nid
    if (/ids$|idlist$/i.test(field)) return [id]
    // `turn` picks among the values learned for this field. With two known values for `groupId`,
    // turn 1 gives the second, and turn 2 finds none and falls back to `id`. A field called
    // plainly `id` takes the candidate itself.
    if (/id$|partitionCode$/i.test(field)) return (field !== 'id' && told.get(field)?.[turn]) || id
    // The nested record follows the same rules: in a changing question, `deviceNameList` holds one
    // record whose `nid` is the device and whose `deviceName` is `Taken`.
    if (/list$|^devices$/i.test(field)) return [record(value)]
    if (/start|^day$/i.test(field)) return '2026-11-01'
    if (/end/i.test(field)) return '2026-12-31'
    if (/name$/i.test(field)) return 'Taken'
    // A question that reads gets learned values just for codes, numbers and the like; other
    // unknown fields stay empty. A question that changes something gets the first value learned,
    // if there is one.
    return !looks || /(no|code|sn|module)$/i.test(field) ? told.get(field)?.[0] : undefined
  }
  const fields = [...(name in SPECIAL ? Object.keys(special) : looks ? [] : TOGETHER), ...Object.keys(about ?? {})]
  return record(value, name.endsWith('FCU') ? ['projectId', ...fields] : fields)
}
/**
 * Walks through an answer and files each plain value under the nearest field name: `{ list: [{ id:
 * 7 }, { id: 8 }] }` adds 7 and 8 to `id`. Four elements of an array and five different values of
 * a field are enough; 0 and false are kept, empty values are not.
 */
function learn({ told }: Place, answer: Data, field = ''): void {
  if (Array.isArray(answer)) for (const one of answer.slice(0, 4)) learn({ told } as Place, one, field)
  else if (answer && typeof answer === 'object')
    for (const [name, value] of Object.entries(answer)) learn({ told } as Place, value, name)
  else if (field && answer !== null && answer !== undefined && answer !== '') {
    const known = told.get(field) ?? []
    told.set(field, known)
    if (known.length < 5 && !known.includes(answer)) known.push(answer)
  }
}

/** A question that an endpoint answers when somebody asks who may do everything. */
export interface Question {
  name: EndpointName
  place: Place
  id: unknown
  turn: number
  /** some endpoints take a list of ids or of records */
  form: 'record' | 'ids' | 'records'
}
const FORMS = ['record', 'ids', 'records'] as const
/**
 * `nid` lets a caller aim the same question at another device, and `about` overrides any field. In
 * the form `ids` neither has an effect, because only `id` is sent.
 */
export function put({ name, place, id, turn, form }: Question, who: string | Person, nid = place.nid, about?: Fields) {
  const one = question(name, { ...place, nid }, id, turn, about)
  const projectType = TYPES[place.site.kind]
  return asked(name, form === 'record' ? one : form === 'ids' ? [id] : [one], who, { projectType })
}

export const questions: Question[] = []
/** Endpoints that have refused every question. */
export const silent = new Set<EndpointName>()
export const OWNER = 'theo' // works with every kind of equipment
export async function findQuestions() {
  const form = new FormData()
  form.append('file', new File([Buffer.from('89504e470d0a1a0a', 'hex')], 'licence.png'))
  // The response encodes the form and invents the boundary between its parts, so body and content
  // type must come from the same object.
  const sent = new Response(form)
  const type = { 'content-type': sent.headers.get('content-type')! }
  picture = ((await receive(Buffer.from(await sent.arrayBuffer()), type, 'en')) as { data: Data }).data.fileName
  for (const site of await begin()) {
    const { units, groups } = buildingOf(site)
    const all = [...units.values()].filter(({ offline }) => !offline)
    // ids that schedules, shortcuts and commands may have
    const counted = [1, 3, 2].map((number) => `${site.id}00000${number}`)
    const fault = all.map(({ wear }) => wear.now()?.id).find(Boolean)
    // The position of an id also sets its `turn` later, as the remainder by 3. For project `1001`
    // the list starts with `1001000001`, and the group, at index 3, has turn 0 again.
    const ids = [...counted, [...groups.keys()][0], fault, `jonas-${site.id}`, `${site.id}-0`, '5', site.id]
    places.push({ site, nid: all[0]!.nid, ids, told: new Map() })
  }
  // A first round with reading endpoints alone, so the world stays as it is. Each answer adds to
  // `told`, from which the following questions already draw.
  for (const place of places) {
    const found = new Set<unknown>()
    for (const name of names.filter((one) => reads(one))) {
      const { success, data } = await put({ name, place, id: place.ids[0], turn: 0, form: 'record' }, OWNER)
      if (!success) continue
      learn(place, data)
      // Handles a list and a single record alike: the first element of an array, or the answer
      // itself.
      const one = [data].flat()[0]
      for (const field of ['id', 'assignmentId', 'outCode']) if (one?.[field]) found.add(one[field])
    }
    place.ids.push(...found)
  }
  for (const name of names) {
    const tries = places.flatMap((place) =>
      place.ids.flatMap((id, i) => FORMS.map((form): Question => ({ name, place, id, turn: i % 3, form }))),
    )
    // Asks one after another and stops at the first success, since each success may change the
    // world for the next attempt.
    const understood = async () => {
      for (const one of tries) if ((await put(one, OWNER)).success) return one
    }
    let one = await understood()
    if (!one) {
      await begin() // an earlier question may have taken away what this one is about
      one = await understood()
    }
    if (one) questions.push(one)
    else silent.add(name)
  }
}

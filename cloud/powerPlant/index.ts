/*
 * Answers the calls about a project's demand response: its bonuses, agreements, contracted
 * devices, notifications and policy papers. Calls that name a project first turn `projectCode`
 * into a place, which bundles site, building and enterprise; `placeFor` serves reading and
 * `managedFor` the writing calls and the list of managers. Figures are worked out anew from the
 * tasks and devices at each call. What is written lives on the enterprise: `out`, `changes`,
 * `notify` and `told`. Checks run before the first write, so a refused call leaves these as they
 * were.
 */
import { managersOf } from '../projects'
import type { BonusRecord } from '../../src/api/calls/powerPlant'
import { tree } from '../building/units'
import { localText, now } from '../core/clock'
import { reportLink } from '../core/pdf'
import { paged, refuse, say, serve, type Call } from '../core/serve'
import { tenants } from '../people'
import { narrowed } from '../scope'
import { bonusesOf, MISSED, FORMS } from './bonuses'
import { changesOf, devicesOf, MOST_CHANGES } from './enterprise'
import { accountIn, managedFor, narrowedBy, placeFor, taskIn, within, type Place } from './find'
import { agreementsOf, documentsOf, provinces } from './papers'
import { isAnswered, gridTasksOf } from './gridTasks'
import './tasks'

/** The devices of an account, and which of them take part. */
function accountFor(call: Call, place: Place, consNo: unknown) {
  const { building, enterprise } = place
  const account = accountIn(call, enterprise, consNo)
  const devices = devicesOf(enterprise, building, [account])
  // `out` lists the devices that stay away, not those that take part, so a device nobody has
  // decided on counts as chosen.
  return { account, devices, chosen: devices.filter(({ nid }) => !enterprise.out.has(nid)) }
}

type Bonus = ReturnType<typeof bonusesOf>[number]
/**
 * Takes the call and place first and the bonus later, so that the result can be handed to `paged`
 * or `map` as it is. A bonus without a form has the words of `MISSED` as its type.
 */
const bonusRow =
  (call: Call, { site }: Place) =>
  ({ at, account, form, yuan }: Bonus): BonusRecord => ({
    releaseTime: localText(at, site.zone),
    consNo: account,
    bonusType: say(call, ...(form ? FORMS[form] : MISSED)),
    bonus: yuan,
  })

serve({
  // `signStatus` is 2 as soon as the enterprise has an account and 0 otherwise. `agreementStatus`
  // is 1 only while an agreement is in effect, so one that is still in review does not count.
  getByProjectCode({ projectCode }, call) {
    const { building, enterprise, site } = placeFor(call, projectCode)
    const devices = devicesOf(enterprise, building)
    const tasks = gridTasksOf(building)
    return {
      companyName: tenants.get(site.tenantId)?.name ?? '',
      signStatus: enterprise.accounts.length ? 2 : 0,
      agreementStatus: agreementsOf(enterprise).some(({ status }) => status === 1) ? 1 : 0,
      responseDeviceNum: devices.filter(({ nid }) => !enterprise.out.has(nid)).length,
      deviceNum: devices.length,
      allTaskNum: tasks.length,
      projectTaskNum: tasks.filter(isAnswered).length,
      consNoList: [...enterprise.accounts],
    }
  },

  bonusTotal({ projectCode }, call) {
    // Bonuses without a form were missed. They are dropped here and so are missing from `count`,
    // while `bonusDetail` still lists them.
    const paid = gridTasksOf(placeFor(call, projectCode).building)
      .flatMap(bonusesOf)
      .filter(({ form }) => form)
    // Rounds once, after adding up, to hide the noise of binary fractions: 0.1 + 0.2 gives
    // 0.30000000000000004, times 100 rounds to 30, and 0.3 is returned.
    const sum = (wanted: keyof typeof FORMS) =>
      Math.round(paid.reduce((total, { form, yuan }) => total + (form === wanted ? yuan : 0), 0) * 100) / 100
    return { count: paid.length, cash: sum('cash'), prepaid: sum('prepaid'), point: sum('point') }
  },
  bonusDetail(ask, call) {
    narrowedBy(ask, 'consNo', 'startTime', 'endTime')
    const place = placeFor(call, ask.projectCode)
    // An empty or absent `consNo` skips the lookup and leaves `account` falsy, which the filter
    // below takes as no narrowing by account.
    const account = ask.consNo && accountIn(call, place.enterprise, ask.consNo)
    const meant = within(call, place, ask.startTime, ask.endTime)
    // `flatMap` and `filter` build new arrays, so sorting in place, newest first, does not disturb
    // the list of tasks.
    const rows = gridTasksOf(place.building)
      .flatMap(bonusesOf)
      .filter((one) => meant(one.at) && (!account || one.account === account))
      .sort((a, b) => b.at - a.at)
    return paged(rows, ask, bonusRow(call, place))
  },
  getTaskBonus({ projectCode, assignmentId }, call) {
    const place = placeFor(call, projectCode)
    return bonusesOf(taskIn(call, place, assignmentId)).map(bonusRow(call, place))
  },
  contractPage(ask, call) {
    const { enterprise, site } = placeFor(call, ask.projectCode)
    // The link carries only the agreement's id. The 'agreement' report in papers.ts works out the
    // same list again and finds the paper by that id.
    return paged(agreementsOf(enterprise), ask, ({ id, accounts, signed, until, status }) => ({
      status,
      name: say(call, 'Demand response agreement', '需求响应协议'),
      consNoList: accounts.map((consNo) => ({ consNo })),
      signUpTime: localText(signed, site.zone),
      endTime: localText(until, site.zone),
      signUpFile: reportLink('agreement', id, call),
    }))
  },

  getProjectConsInfo({ projectCode }, call) {
    const place = placeFor(call, projectCode)
    return place.enterprise.accounts.map((consNo) => {
      const { devices, chosen } = accountFor(call, place, consNo)
      return { consNo, signedDeviceNum: chosen.length, deviceNum: devices.length }
    })
  },
  listDevice({ projectCode, consNo }, call) {
    const { devices, chosen } = accountFor(call, placeFor(call, projectCode), consNo)
    // Works by identity: `chosen` is filtered from `devices`, so both hold the same unit objects.
    const selected = new Set(chosen)
    return devices.map((unit) => ({ nid: unit.nid, deviceName: unit.name, selected: selected.has(unit) }))
  },
  listDeviceGroup({ projectCode, consNo }, call) {
    const place = placeFor(call, projectCode)
    const { devices, chosen } = accountFor(call, place, consNo)
    // The building is cut down to the account's devices before the tree is built, so the groups
    // count these and not the whole project.
    const shown = narrowed(place.building, new Set(devices.map(({ nid }) => nid)))
    return {
      groups: tree(shown, true, say(call, 'Ungrouped', '未分组')),
      selectedNids: chosen.map(({ nid }) => nid),
    }
  },
  modificationInfo({ projectCode, consNo }, call) {
    const { enterprise } = placeFor(call, projectCode)
    return { max: MOST_CHANGES, used: changesOf(enterprise, accountIn(call, enterprise, consNo), now()) }
  },
  // Replaces the chosen devices of one account. `nids` is the full new selection, not a
  // difference, and an empty list takes the account out with every device. The limit is checked
  // after the comparison with the present choice, so sending the same set again succeeds even when
  // no changes are left.
  updateContractedDevice({ projectCode, consNo, nids }, call) {
    const place = managedFor(call, projectCode)
    const { enterprise } = place
    const { account, devices, chosen } = accountFor(call, place, consNo)
    if (!Array.isArray(nids)) refuse(say(call, 'Please select device', '请选择设备'))
    // Ids are compared as text, and the set removes duplicates. Without that, the size comparison
    // below would take a repeated id for a change.
    const wanted = new Set(nids.map(String))
    // Bounds the change to this account. With own devices a and b, `out` holding b and x, and b
    // wanted, x is kept because it belongs elsewhere, a is added, and `out` becomes x and a.
    const own = new Set(devices.map(({ nid }) => nid))
    if (![...wanted].every((nid) => own.has(nid)))
      refuse(say(call, 'This device is not on this account', '该设备不属于此用电户号'), 404)
    // unchanged: it uses up none of the year's changes
    if (chosen.length === wanted.size && chosen.every(({ nid }) => wanted.has(nid))) return true
    if (changesOf(enterprise, account, now()) >= MOST_CHANGES)
      refuse(say(call, 'The devices cannot be changed again this year', '本年度修改次数已用完'))
    // a new set: tasks that were announced before keep the old one
    enterprise.out = new Set([
      ...[...enterprise.out].filter((nid) => !own.has(nid)),
      ...[...own].filter((nid) => !wanted.has(nid)),
    ])
    // `changesOf` is asked with the account and the time, so both are recorded, and only once the
    // new set is in place.
    enterprise.changes.push({ account, at: now() })
    return true
  },

  getConfig: ({ projectCode }, call) => placeFor(call, projectCode).enterprise.notify,
  updateConfig({ projectCode, ...more }, call) {
    const { enterprise } = managedFor(call, projectCode)
    // Exactly one setting may be sent besides `projectCode`. With none, the default leaves `name`
    // undefined; with two, `other` is filled; both are refused.
    const [[name, on] = [], other] = Object.entries(more)
    if (other || (name !== 'smsNotify' && name !== 'appNotify') || typeof on !== 'boolean')
      return refuse(say(call, 'This cannot be set', '设置无效'))
    enterprise.notify[name] = on
    return true
  },
  listUser({ projectCode }, call) {
    const { enterprise, site } = managedFor(call, projectCode)
    return managersOf(site).map(({ id, name, phone }) => ({
      userId: id,
      userName: name,
      phone,
      selected: enterprise.told.has(id),
    }))
  },
  updateNotifyUser({ projectCode, userId }, call) {
    const { enterprise, site } = managedFor(call, projectCode)
    const managers = managersOf(site)
    // An empty array passes, since `every` holds for it, and then clears the list. One id that is
    // not a manager's refuses the whole request.
    if (!Array.isArray(userId) || !userId.every((id) => managers.some((one) => one.id === String(id))))
      refuse(say(call, 'There is no such person', '人员不存在'), 404)
    enterprise.told = new Set(userId.map(String))
    return true
  },

  // The level may come as text or number. A missing one becomes NaN, equals nothing and is
  // refused.
  getAreaSelectByLevel: ({ level }, call) =>
    Number(level) === 7 ? provinces(call.language) : refuse(say(call, 'There is no such level', '区域级别不存在')),
  getByCode({ areaCode }, call) {
    const documents = documentsOf(String(areaCode), call.language)
    // Only an unknown area gives undefined. A province without documents gives an empty array,
    // which is truthy, and is answered with no files.
    if (!documents) return refuse(say(call, 'There is no such area', '区域不存在'), 404)
    return {
      detailFiles: documents.map(({ id, title }) => ({
        code: id,
        fileName: title,
        fileUrl: reportLink('policy', id, call),
      })),
    }
  },
})

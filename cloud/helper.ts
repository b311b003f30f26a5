import type { HelperContact } from '../src/api/calls/user'
import { dayText, now } from './core/clock'
import { keptIn } from './core/keep'
import { refuse, say, serve, type Call } from './core/serve'
import { contactOf } from './faults/service'
import type { Person } from './people'
import { managedOnly, manages, siteByCode, siteOf, sites } from './projects'
import type { Site } from './model/machines'

/** The after-sale helper of a project: while it is on, engineers call its contacts when something fails. */
interface Helper {
  on: boolean
  /** none until somebody has set it up, then one to ten */
  contacts: HelperContact[]
  next: number
}
const helpers = new WeakMap<Site, Helper>()
const MOST = 10

export function helperOf(id: string): Helper {
  const site = sites.get(id)!
  const known = helpers.get(site)
  if (known) return known
  const made: Helper = { on: false, contacts: [], next: 1 }
  helpers.set(site, made)
  const { person } = contactOf(site)
  // in a project that began without machines nobody has set it up yet
  if (person && Object.keys(site.holds).length) {
    made.on = true
    made.contacts.push({ id: `${id}-0`, tellName: person.name, tellPhone: person.phone })
  }
  return made
}
/** The helper of a project, for managers alone: it is set once for everybody, and holds phone numbers. */
function managed(call: Call, site: Site): Helper {
  managedOnly(call, site)
  return helperOf(site.id)
}

/** The month in which somebody wants no more reminders, by project. */
const quiet = new WeakMap<Person, Map<string, string>>()
const monthOf = ({ zone }: Site) => dayText(now(), zone).slice(0, 7)

function contactIn(call: Call, { tellName, tellPhone }: Omit<HelperContact, 'id'>) {
  const [name, phone] = [String(tellName ?? '').trim(), String(tellPhone ?? '').trim()]
  if (!name || name.length > 50) refuse(say(call, 'Please enter the contact name', '请输入联系人姓名'))
  if (!/^1[3-9]\d{9}$/.test(phone)) refuse(say(call, 'The phone number is incorrect', '联系电话格式不正确'))
  return { tellName: name, tellPhone: phone }
}
/** The project that a list of contacts is for: all of them have to name the same one. */
function listed(call: Call, list: readonly { projectCode: string }[]): Site {
  const [code, other] = new Set(Array.isArray(list) ? list.map(({ projectCode }) => projectCode) : [])
  if (!code || other) refuse(say(call, 'Which project is meant?', '项目不明确'))
  return siteByCode(call, code)
}
const contactFor = (call: Call, { contacts }: Helper, id: unknown) =>
  contacts.find((one) => one.id === String(id)) ?? refuse(say(call, 'There is no such contact', '联系人不存在'), 404)

serve({
  getAfterSaleServiceHelperStatus({ projectCode }, call) {
    const site = siteByCode(call, projectCode)
    const { on, contacts } = helperOf(site.id)
    return {
      status: on ? 1 : 0,
      isStarted: contacts.length > 0,
      needRemind: !on && manages(call.person, site) && quiet.get(call.person)?.get(site.id) !== monthOf(site),
    }
  },
  setRemindStatus({ projectCode, needRemind }, call) {
    const site = siteByCode(call, projectCode)
    const mine = keptIn(quiet, call.person, () => new Map<string, string>())
    if (String(needRemind) === '0') mine.set(site.id, monthOf(site))
    else mine.delete(site.id)
    return true
  },
  modifyStatus({ projectCode, status }, call) {
    const helper = managed(call, siteByCode(call, projectCode))
    if (!['0', '1'].includes(String(status))) refuse(say(call, 'It is either on or off', '状态无效'))
    if (!helper.contacts.length) refuse(say(call, 'Please add at least one contact', '请至少添加一个联系人'))
    helper.on = String(status) === '1'
    return true
  },
  getAllMemberList: ({ projectCode }, call) => managed(call, siteByCode(call, projectCode)).contacts,
  addMember(list, call) {
    const site = listed(call, list)
    const helper = managed(call, site)
    const made = list.map((one) => contactIn(call, one))
    if (helper.contacts.length + made.length > MOST)
      refuse(say(call, 'Only up to 10 contacts can be added at most', '最多添加10个联系人'))
    for (const one of made) helper.contacts.push({ id: `${site.id}-${helper.next++}`, ...one })
    return true
  },
  editMember(list, call) {
    const helper = managed(call, listed(call, list))
    const made = list.map((one) => [contactFor(call, helper, one.id), contactIn(call, one)] as const)
    for (const [contact, change] of made) Object.assign(contact, change)
    return true
  },
  deleteMember({ id }, call) {
    const helper = managed(call, siteOf(call, String(id).split('-')[0]))
    const contact = contactFor(call, helper, id)
    if (helper.contacts.length === 1)
      refuse(say(call, 'Please keep at least one contact person', '请至少保留一个联系人'))
    helper.contacts = helper.contacts.filter((one) => one !== contact)
    return true
  },
})

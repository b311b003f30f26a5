import '../prove'
import { expect, test } from 'vitest'
import { endpoints, type EndpointName } from '@/api/endpoints'
import { t } from '@/locale'
import { notices } from '@/shell/notices'
import { top } from '@/shell/stack'
import { session } from '@/store/session'
import { asked, person, type Data } from '../../cloud/asked'
import { buildingOf } from '../../cloud/building/units'
import { timetableOf } from '../../cloud/schedules/timetable'
import { all, begin, near, overlay, pass, tap, write } from '../phone/phone'
import { FORMS } from './forms'
import { newSite, PEOPLE } from './people'
import { end, openPage, wordsOf } from './tour'

/** Something in what a form has sent that a colleague can change as well: a text, a tick, or one of several ids. */
interface Part {
  path: readonly string[]
  member?: unknown
}
function partsOf(sent: Data, path: readonly string[] = []): Part[] {
  if (Array.isArray(sent) && sent.length && typeof sent[0] !== 'object') return [{ path, member: sent[0] }]
  if (sent && typeof sent === 'object')
    return Object.entries(sent).flatMap(([field, value]) => partsOf(value, [...path, field]))
  return (sent || sent === false) && !/id$|code|level/i.test(path.at(-1)!) ? [{ path }] : []
}
const valueAt = (sent: Data, path: readonly string[]) => path.reduce((value, field) => value?.[field], sent)
const read = (sent: Data, { path, member }: Part) =>
  member === undefined ? valueAt(sent, path) : !!valueAt(sent, path)?.includes(member)
/** another text of the same sort, which most rules for names, numbers and dates allow */
function other(text: string): string {
  const last = text.at(-1) ?? ''
  const next = /\d/.test(last)
    ? (Number(last) + 1) % 10
    : /[a-y]/.test(last)
      ? String.fromCharCode(last.charCodeAt(0) + 1)
      : 'a'
  return text.slice(0, -1) + next
}
function changed(sent: Data, { path, member }: Part): Data {
  const copy = structuredClone(sent)
  const within = valueAt(copy, path.slice(0, -1))
  const old = within[path.at(-1)!]
  within[path.at(-1)!] =
    member !== undefined
      ? old.includes(member)
        ? old.filter((one: unknown) => one !== member)
        : [...old, member]
      : typeof old === 'boolean'
        ? !old
        : typeof old === 'number'
          ? old + 1
          : other(old)
  return copy
}

const forms = Object.entries(FORMS).flatMap(([call, list]) => list.map((form) => [call as EndpointName, form] as const))

test('every call that replaces what is stored belongs to a form that is tried here', () => {
  const names = (Object.keys(endpoints) as EndpointName[]).filter((name) => endpoints[name].replaces)
  expect(names.filter((name) => !FORMS[name])).toEqual([])
  // they say one thing only, or what belongs to the user alone
  const others = [
    'updateUserMessage',
    'updateDeviceIcon',
    'updateGroup',
    'updateConfig',
    'updateSwitchStatus',
    'modifyStatus',
  ]
  const like = Object.entries(endpoints).filter(([name, { changes }]) => changes && /update|edit|modify/i.test(name))
  expect(like.flatMap(([name, { replaces }]) => (replaces || others.includes(name) ? [] : name))).toEqual([])
})

/**
 * Two phones have each form open. What is changed on the first must still be there once the second has saved something
 * else; where both have changed the same, the second asks; and what the first has deleted can be kept as a new record.
 * What the cloud refuses stays filled in.
 */
test.each(forms.map(([call, form]) => [form.page, call, form] as const))(
  '%s, which sends %s, keeps what a colleague has changed meanwhile',
  async (page, call, { of: kind, site: id, query = () => ({}), opens = [], gone }) => {
    const [, , who, usual, holds] = PEOPLE.find(([one]) => one === kind)!
    const site = newSite(id ?? usual, holds)
    let sent: [EndpointName, Data][] = []
    let refuses = false
    const tell = async (name: EndpointName, ask: unknown) => (await asked(name, ask, who)).data
    await begin(person(who), site, kind, page, undefined, {
      does: (name) => ({ there: 1, back: 1, trouble: refuses && name === call ? 'refused' : undefined }),
      asked: (name, ask) => void (endpoints[name].changes && sent.push([name, structuredClone(ask)])),
    })
    session.setUser({ ...session.user.value!, isTenantAdmin: true, isAppManager: true })
    const building = buildingOf(site)
    for (const schedule of timetableOf(building).list) schedule.on = false // else some are in conflict
    const nid = [...building.units.keys()][0]
    const asks = { nid, deviceNid: nid, ...(await query(building, tell)) } as Record<string, string>

    const within = (what: string) => (overlay() ? near(what) : all(what))
    const open = () => openPage(page, asks, opens)
    let questions = ''
    let typed = ''
    /** changes the first text, or the last tick, and saves */
    async function save(name = call): Promise<Data> {
      sent = []
      questions = ''
      const field = within('input, textarea')[0]
      const box = within('[role=checkbox], [role=switch], .turn').at(-1)
      typed = field ? other(field.value || field.getAttribute('value') || 'a') : ''
      if (field) await write(field, typed)
      else if (box) await tap(box)
      const begun = top()
      for (let i = 0; i < 12 && top() === begun && !sent.length; i++) {
        const buttons = near('.btn')
        if (overlay() && buttons.length) questions += overlay()!.textContent
        const next = end() ?? (overlay() ? buttons.at(-1) : all('.link').at(0))
        if (next) await tap(next)
        await pass(700)
      }
      await pass(1500)
      return sent.find(([one]) => one === name)?.[1]
    }

    const told = () => !!notices.toast?.text.includes(t('merge.others', { changes: '' }))

    await open()
    const [begun, sheet] = [top(), overlay()]
    refuses = true
    await save()
    expect(top() === begun && (!sheet || overlay() === sheet), 'a refused form is still there').toBe(true)
    refuses = false

    await open()
    const first = await save()
    expect(told(), 'nobody else has changed anything').toBe(false)
    expect(first, `no ${call}, but ${JSON.stringify(sent)}`).toBeDefined()
    const parts = partsOf(first)
    const text = typed
    await open()
    // a tick that is changed again goes back; the devices of an account can be changed three times a year only
    const second = text || parts.some(({ member }) => member !== undefined) ? first : await save()
    const own = parts.find((part) => (text ? read(first, part) === text : read(first, part) !== read(second, part)))
    let kept = false
    for (const part of parts.filter((one) => one !== own)) {
      await open()
      const theirs = changed(first, part)
      if (!(await asked(call, theirs, who)).success) continue
      const last = await save()
      kept = !!last && read(last, part) === read(theirs, part)
      if (kept) expect(told(), `${part.path.join('.')} went in without a word`).toBe(true)
      if (kept) break
      // perhaps the form does not take this from the record: then it does not for anybody who opens it later either
      const again = changed(last ?? first, part)
      await asked(call, again, who)
      await open()
      expect(read(await save(), part), `${part.path.join('.')} is back`).not.toEqual(read(again, part))
    }
    if (!kept) {
      expect(own, `nothing else can be changed: ${all('button').map(wordsOf).join('; ')}`).toBeDefined()
      await open()
      await asked(call, changed(changed(first, own!), own!), who) // not what is typed here
      await save()
      expect(questions).toContain(t('merge.title'))
    }
    if (!gone) return
    const [by, ask, anew] = gone
    await open()
    expect((await asked(by, ask(first), who)).success).toBe(true)
    expect(await save(anew), questions).toBeDefined()
  },
)

import type { Route } from '@/config/pages'
import { t } from '@/locale'
import { notices } from '@/shell/notices'
import { open as openPage, top } from '@/shell/stack'
import type { World } from '../moments'
import { all, near, one, overlay, pass, route, tap, unanswered, write } from '../phone/phone'
import type { Piece } from '../phone/screen'
import { idsIn, nameOf, type Records } from '../reading/records'
import { IN_THE_WAY, listener, saved, type Told } from '../reading/said'

/** A change to a schedule, a shortcut, a group or a machine, with what it should lead to. */
export interface Deed {
  text: string
  /** facts with the values that they should have afterwards */
  sets?: Records
  /** a new record of this sort, by this name */
  makes?: { sort: string; name: string }
  /** a record that is gone */
  ends?: string
  /** the machine that was commanded */
  nid?: string
  /** how it ended, as far as the app has said */
  told: Told
}

/** where records are changed on a page of their own */
interface Forms {
  ofSchedule?: Route
  ofShortcut?: Route
  /** where groups are made and renamed, and where a machine is renamed */
  ofGroups?: Route
  ofName?: Route
}

/**
 * The user who changes schedules, shortcuts, groups and names in the app. `meanwhile` lets others act while a form is
 * open.
 */
export function keeper(
  { dice, tell }: World,
  { ofSchedule, ofShortcut, ofGroups, ofName }: Forms,
  refusals: ReadonlySet<string>,
  meanwhile: () => Promise<void>,
) {
  let made = 0
  const said = listener(refusals)
  /** others had changed the same, and their version was chosen */
  let gaveWay = false
  /** others had deleted the record, and it was kept as a new one */
  let anew = false

  async function answer() {
    const sheet = near('.sheet-head')[0]
    if (sheet) return void (sheet.querySelector('[aria-busy=true]') || (await tap(sheet.children[0]!)))
    const buttons = near('.btn')
    const text = near('h2')
      .map((piece) => piece.textContent.trim())
      .join(' ')
    const both = text.includes(t('merge.title'))
    const first = saved().includes(text) || (both && dice.happens(0.5))
    gaveWay ||= both && first
    const [, gone = ''] = t('merge.deleted', { what: '\n' }).split('\n')
    anew ||= near('p').some((piece) => piece.textContent.includes(gone))
    said.hear(near('.conflicts').length ? IN_THE_WAY : text)
    const piece = first ? buttons[0] : buttons.at(-1)
    tell(`    "${text}": ${piece?.textContent.trim()}`)
    if (piece) await tap(piece)
  }
  /** Waits until a change has ended, and answers the dialogs on the way. */
  async function end() {
    for (let i = 0; i < 100; i++) {
      await pass(300)
      if (overlay()) await answer()
      // a switched row may leave its list before the app says how that ended, so the words are awaited too
      else if (!unanswered && !notices.loading.length && !all('[aria-busy=true]').length && (said.verdict() || i > 30))
        return
    }
  }

  /** every change that the list in front offers: its switches, and its buttons to delete */
  function inList(records: Records): [Piece, Deed][] {
    const sort = /shortcut/.test(route()!) ? 'shortcut' : 'schedule'
    const these = idsIn(records, sort).map((id) => `${sort} ${id}`)
    const longest = these.sort((a, b) => nameOf(records, b).length - nameOf(records, a).length)
    const recordIn = (text = '') => longest.find((record) => text.includes(nameOf(records, record)))

    const switches = all('.switch').flatMap((piece): [Piece, Deed][] => {
      const record = recordIn(piece.getAttribute('aria-label')!)
      if (!record) return []
      const on = piece.getAttribute('aria-checked') !== 'true'
      const fact = sort === 'schedule' ? ['on', String(on)] : ['onOff', on ? '"ON"' : '"OFF"']
      const sets = new Map([[`${record} ${fact[0]}`, fact[1]!]])
      return [[piece, { text: `switch ${record} ${on ? 'on' : 'off'}`, sets, told: 'done' }]]
    })
    const bins = all('.aside').flatMap((piece): [Piece, Deed][] => {
      const record = piece.matches('.copy') ? undefined : recordIn(piece.parentNode!.textContent)
      return record ? [[piece, { text: `delete ${record}`, ends: record, told: 'done' }]] : []
    })
    return [...switches, ...bins]
  }

  async function fillIn(records: Records): Promise<Deed | undefined> {
    const sort = dice.of([ofSchedule && 'schedule', ofShortcut && 'shortcut'].filter((one) => !!one))
    const record = sort && dice.of(idsIn(records, sort).map((id) => `${sort} ${id}`))
    if (!record) return undefined
    const isNew = dice.happens(0.4)
    // a copy would be in conflict with its original while that is on
    if (isNew && records.get(`${record} on`) === 'true') return undefined
    const mode = !isNew ? 'edit' : sort === 'schedule' ? 'copy' : 'add'
    openPage(sort === 'schedule' ? ofSchedule! : ofShortcut!, { id: record.split(' ')[1], mode })
    await end()
    const field = one('input')
    if (!field) return undefined // the record could not be loaded, or cannot be renamed
    const name = `Mine ${++made}`
    const text = `${mode} ${record}: "${name}"`
    tell(text)
    await write(field, name)
    if (dice.happens(0.6)) await meanwhile()
    const form = top()!
    said.begin(form)
    for (let i = 0; i < 6 && top() === form && !said.all().length; i++) {
      await pass(500) // the buttons of a new step do not take taps at once
      const next = all('.btn').findLast((piece) => piece.closest('.foot'))
      if (next) await tap(next)
      await end()
    }
    const means =
      isNew || anew ? { makes: { sort, name } } : { sets: new Map([[`${record} name`, JSON.stringify(name)]]) }
    return { text, ...means, told: top() === form ? 'not done' : 'done' }
  }

  /** writes a name into the dialog that is open, and confirms it */
  async function giveName(text: string, what: (name: string) => Partial<Deed>): Promise<Deed | undefined> {
    const field = near('input')[0]
    if (!overlay() || !field) return undefined
    const name = `Mine${++made}`
    tell(`${text} "${name}"`)
    await write(field, name)
    if (dice.happens(0.3)) await meanwhile()
    said.begin()
    await tap(near('.ok')[0]!)
    await end()
    return { text: `${text} "${name}"`, ...what(name), told: 'done' }
  }
  const named = (record: string) => (name: string) => ({ sets: new Map([[`${record} name`, JSON.stringify(name)]]) })
  async function nameUnit(records: Records) {
    const record = `unit ${dice.of(idsIn(records, 'unit'))}`
    openPage(ofName!, { nid: record.split(' ')[1] })
    await end()
    const row = all('.row').find((piece) => piece.textContent.includes(nameOf(records, record)))
    if (!row) return undefined
    await tap(row)
    return giveName(`call ${record}`, named(record))
  }
  async function nameGroup(records: Records) {
    openPage(ofGroups!)
    await end()
    const groups = idsIn(records, 'group').map((id) => `group ${id}`)
    const pencils = all('.icon-btn').flatMap((piece): [Piece, string][] => {
      const record = groups.find(
        (one) => piece.getAttribute('aria-label') === `${t('page.group.edit')} ${nameOf(records, one)}`,
      )
      return record ? [[piece, record]] : []
    })
    if (!pencils.length || dice.happens(0.4)) {
      const create = all('.btn').findLast((piece) => piece.closest('.foot'))
      if (create) await tap(create)
      return giveName('make a group', (name) => ({ makes: { sort: 'group', name } }))
    }
    const [pencil, record] = dice.of(pencils)
    await tap(pencil)
    if (!near('input').length) await tap(near('.row')[0]!)
    return giveName(`call ${record}`, named(record))
  }

  /** Switches a machine, and waits until the app says how the command ended. */
  async function command(): Promise<Deed | undefined> {
    const piece = dice.of(all('.switch').filter((one) => one.closest('[data-nid]') && !one.disabled))
    if (!piece) return undefined
    const card = piece.closest('[data-nid]')!
    const { nid } = card.dataset
    // a heat pump whose card says standby has its switch on, but a tap starts it
    const wakes = card.textContent.includes(t('pages.heatPump-device.deviceCard.index.待机中'))
    const to = piece.getAttribute('aria-checked') === 'true' && !wakes ? '0' : '1'
    const text = `command ${nid} power=${to}`
    tell(text)
    await tap(piece)
    for (let i = 0; i < 60 && !said.verdict(); i++) {
      await pass(500)
      if (overlay()) await answer()
    }
    return { text, nid, sets: new Map([[`unit ${nid} power`, JSON.stringify(to)]]), told: 'unheard' }
  }

  async function change(records: Records): Promise<Deed | undefined> {
    const here = /schedule|shortcut/.test(route()!) ? inList(records) : []
    if (dice.happens(0.5) && all('[data-nid]').length) return command()
    if (!here.length || dice.happens(0.3))
      return dice.of([fillIn, fillIn, ofGroups ? nameGroup : fillIn, ofName ? nameUnit : fillIn])(records)
    const [piece, deed] = dice.of(here)
    if (dice.happens(0.3)) await meanwhile()
    tell(deed.text)
    await tap(piece)
    await end()
    return deed
  }

  return {
    leave: said.leave,
    async act(records: Records): Promise<Deed | undefined> {
      said.begin()
      gaveWay = anew = false
      const deed = await change(records)
      if (!deed) return undefined
      deed.told = gaveWay ? 'unheard' : (said.verdict() ?? deed.told)
      tell(`    ${deed.told}: ${said.all().join(' | ')}`)
      return deed
    },
  }
}

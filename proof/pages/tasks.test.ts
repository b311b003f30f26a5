/*
 * Gives commands straight to the local cloud, then opens the log page of the resulting task in the
 * app and reads its text. The rows of both tables name a log, with its kind, site, person and
 * page, and both tests first put that person into the app with begin. The first test commands
 * something itself, the second looks for the run of a schedule that is already among the tasks.
 */
import '../prove'
import { beforeAll, expect, test } from 'vitest'
import type { EndpointName } from '@/api/endpoints'
import type { KindId } from '@/config/kinds'
import type { Route } from '@/config/pages'
import { open } from '@/shell/stack'
import { asked, person } from '../../cloud/asked'
import { tasksOf } from '../../cloud/building/commands'
import { sites } from '../../cloud/projects'
import { seed } from '../../cloud/seed'
import { begin, one, pass } from '../phone/phone'

beforeAll(() => seed('en'))

const off = { controls: [{ name: 'onOff', value: '0' }], repeatCheck: false }
const cooler = { ...off, controls: [{ name: 'acStatus', value: '0' }], deviceType: 'elevator' }
/**
 * Here it is the value 1 that stops, unlike the 0 in off.
 */
const stop = { controls: [{ name: 'i_stop', value: '1' }], _password: '' }

interface Log {
  kind: KindId
  site: string
  /** gives the command */
  who: string
  page: Route
}
const rooms: Log = { kind: 'zef', site: '1001', who: 'jonas', page: 'pages/reports/task-detail/index' }
const coils: Log = { kind: 'fengjipanguan', site: '1008', who: 'frida', page: 'pages/fcu/task-detail/index' }
const pumps: Log = { kind: 'heatPump', site: '1007', who: 'theo', page: 'pages/heatpump-reports/task-detail/index' }
/**
 * The spread comes first, so kind, site and who are replaced while the page of the room log stays.
 */
const cars: Log = { ...rooms, kind: 'lift', site: '1006', who: 'lena' }
const chillers: Log = { kind: 'water', site: '1009', who: 'jule', page: 'pages/water/running-log-detail/index' }

/** `type` is the tab of the log, as its address names it */
test.each<[string, Log, type: number, EndpointName, object]>([
  ['one room', rooms, 3, 'deviceControl', { ...off, nid: 'n1001-2' }],
  ['many rooms', rooms, 0, 'batchDeviceControl', { ...off, nidList: ['n1001-1', 'n1001-2'] }],
  ['the rooms of a shortcut', rooms, 2, 'postQuickControlAction', { quickControlId: 1_001_000_002 }],
  ['one fan-coil', coils, 2, 'deviceControlFCU', { ...off, nid: 'n1008-c1' }],
  ['many fan-coils', coils, 0, 'batchDeviceControlFCU', { ...off, nidList: ['n1008-c1', 'n1008-c2'] }],
  ['one heat pump', pumps, 1, 'heatpumpDeviceControl', { ...off, nid: 'n1007-h3' }],
  ['many heat pumps', pumps, 0, 'sendBatchControl', { ...off, nidList: ['n1007-h3'] }],
  ['the air conditioner of a lift', cars, 0, 'batchDeviceControl', { ...cooler, nidList: ['n1006-1'] }],
  ['a chiller', chillers, 3, 'postChillerControl', { ...stop, nid: 'n1009-1' }],
])('the page of a task says what was commanded to %s', async (_what, { kind, site, who, page }, type, name, record) => {
  const line = { does: () => ({ there: 0, back: 0 }) }
  await begin(person(who), sites.get(site)!, kind, 'pages/user/index', undefined, line)
  // Has to come after begin, which forgets the buildings and sets the clock back.
  expect(await asked(name, { ...record, projectId: site }, who)).toMatchObject({ success: true })
  // Takes the first task for the one just commanded, so tasksOf has to list the newest first.
  const { id, steps } = tasksOf(site)[0]!
  open(page, { tid: id, type })
  await pass(3000)
  const text = one('.stack')?.textContent
  // One pattern serves the whole table, so a row added to it has to read as off too.
  expect(text).toMatch(/off/i)
  expect(text).toContain(steps[0]!.unit.name)
})

test.each<[string, Log, type: number]>([
  ['rooms', rooms, 1],
  ['fan-coils', coils, 1],
])('the page of a run names the schedule of %s', async (_what, { kind, site, who, page }, type) => {
  const line = { does: () => ({ there: 0, back: 0 }) }
  await begin(person(who), sites.get(site)!, kind, 'pages/user/index', undefined, line)
  // Nothing is commanded here: if the site has no task of a schedule, this line throws before the
  // page opens.
  const { id, of } = tasksOf(site).find((task) => task.kind === 'schedule')!
  open(page, { tid: id, type })
  await pass(3000)
  expect(one('.stack')?.textContent).toContain(of)
})

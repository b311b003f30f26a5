/*
 * Runs useChiller against a faked cloud and fake timers, from load through set and command to the
 * reload that follows. The fake reports a target of 7 and a load limit of 100, and tests override
 * single answers. They check which values are sent, how the end of a command is judged and when
 * the chiller counts as busy.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { api } from '@/api/client'
import { useChiller } from './commands'

// Vitest hoists this above cloud, so the factory hands out an empty api that beforeEach fills.
vi.mock('@/api/client', () => ({ api: {}, CallError: Error }))

const item = (name: string, value: string) => ({ name, value, title: { i18n: name, cn: name } })
/**
 * The detail has no masterSalveCode, so load looks for no followers and getAllSysDevicesById can
 * be left out.
 */
const cloud = {
  getDeviceDetailByNid: vi.fn(() => ({
    data: { nid: 'c1', gatewaySn: 'g1', cardParamsUp: [{ pointKey: 'running_status', desc: '{}', value: '1' }] },
  })),
  postQueryControlCommandPwd: vi.fn(() => ({ data: { password: 'stand-in', id: '7' } })),
  postChillerControlActionList: vi.fn(() => ({
    data: [item('control_mode', '4'), item('i_stop', ''), item('i_target_temp', '7'), item('i_load_limit', '100')],
  })),
  postChillerControl: vi.fn((_: unknown) => ({ success: true })),
  queryDeviceCommandResultV2: vi.fn(() => ({ data: { status: 'SUCCESS' } as object })),
}
beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  Object.assign(api, cloud)
})

async function send(chiller: ReturnType<typeof useChiller>, items = chiller.controls('values')) {
  const outcome = chiller.command('values', items)
  await vi.runAllTimersAsync()
  return outcome
}

it('writes only the values that somebody changed', async () => {
  const chiller = useChiller('c1')
  await chiller.load()
  chiller.set('i_target_temp', 9)
  chiller.set('i_load_limit', 60)
  // 100 is what the chiller already has, so set drops the 60 and only the 9 remains to be sent.
  chiller.set('i_load_limit', 100)
  await send(chiller)
  expect(cloud.postChillerControl).toHaveBeenCalledExactlyOnceWith({
    controls: [{ name: 'i_target_temp', value: 9 }],
    nid: 'c1',
    projectId: '',
    _password: 'stand-in',
  })
  // Success ends the change to 9, and the list read after it still says 7, so the target is 7
  // again.
  expect(chiller.values.value.map(({ target }) => target)).toEqual(['7', '100'])
})

it('takes every end for success that is no failure, and what the chiller has by then for sent', async () => {
  const chiller = useChiller('c1')
  await chiller.load()
  chiller.set('i_load_limit', 60)
  // COMPLETED is not in KNOWN, so it is read as SUCCESS and the first query is also the last.
  cloud.queryDeviceCommandResultV2.mockReturnValueOnce({ data: { status: 'COMPLETED' } })
  expect(await send(chiller)).toBeTruthy()
  expect(cloud.queryDeviceCommandResultV2).toHaveBeenCalledOnce()

  chiller.set('i_target_temp', 9)
  cloud.postChillerControlActionList.mockReturnValueOnce({ data: [item('i_target_temp', '9')] }) // no answer said so
  await chiller.load()
  expect(chiller.controls('values')).toEqual([])
})

it('does not take the end of the command before for its own, and keeps the targets of one that failed', async () => {
  const chiller = useChiller('c1')
  await chiller.load()
  chiller.set('i_load_limit', 60)
  cloud.queryDeviceCommandResultV2
    .mockReturnValueOnce({ data: { status: 'PROCESSING' } })
    .mockReturnValueOnce({ data: { status: 'FAIL', reason: 'The valve sticks' } })
  const outcome = chiller.command('values', chiller.controls('values'))
  // The query names the chiller but not the command, so a hasty answer could belong to the one
  // before. With a pause of 3000 ms nothing is asked by 2900.
  await vi.advanceTimersByTimeAsync(2900)
  expect(cloud.queryDeviceCommandResultV2).not.toHaveBeenCalled()
  await vi.runAllTimersAsync()
  expect(await outcome).toContain('The valve sticks')
  expect(chiller.values.value[1]!.target).toBe(60)
})

it('stays busy until the state after the command is known, on every page that shows the chiller', async () => {
  const [sender, reopened] = [useChiller('c1'), useChiller('c1')]
  await Promise.all([sender.load(), reopened.load()])
  let answer = (_: unknown) => {}
  // Holding back this answer keeps the reload open after the command has ended, so busy rests on
  // loading alone.
  cloud.postChillerControlActionList.mockReturnValue(new Promise((done) => (answer = done)) as never)
  expect(await send(sender)).toBeTruthy()
  expect([sender.busy.value, reopened.busy.value]).toEqual([true, true])
  answer({ data: [item('control_mode', '3')] })
  await vi.runAllTimersAsync()
  expect([sender, reopened].map(({ busy, mode }) => [busy.value, mode.value])).toEqual([
    [false, '3'],
    [false, '3'],
  ])
})

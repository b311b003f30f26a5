/*
 * Plays taps on home screen shortcuts against a faked phone that holds one waiting id, and answers
 * the questions that follow through the list of open dialogs. A tap starts the run without waiting
 * for its end, so a test can answer while the run is held up, and awaits the run afterwards.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { api, CallError } from '@/api/client'
import { allTexts } from '@/locale'
import { openDialogs, type OpenDialog } from '@/shell/dialogs'
import { session } from '@/store/session'
import { dropShortcutQuestion, runWaitingShortcut } from './shortcutStart'

const phone = vi.hoisted(() => ({ waiting: undefined as string | undefined }))
vi.mock('@/shell/phone/launch', () => ({
  waitingShortcut: () => phone.waiting,
  // Forgets the id only while it is still the waiting one, so taking an older shortcut can't lose
  // a newer tap.
  shortcutTaken: (id: string) => phone.waiting === id && (phone.waiting = undefined),
}))
const HEAT = JSON.stringify([
  { name: 'onOff', value: '1' },
  { name: 'runMode', value: '3' },
])
const tap = (id: string) => {
  phone.waiting = id
  // The aborted run returns to its loop, which then reads the id set above; while that loop lives,
  // the call below hands back its promise instead of starting a second one.
  dropShortcutQuestion()
  return runWaitingShortcut()
}

beforeAll(allTexts)
beforeEach(() => {
  vi.clearAllMocks()
  session.setToken('t')
  session.setProject({ id: '1', name: 'Tower' } as never)
  vi.spyOn(api, 'queryProjectById').mockResolvedValue({ data: { id: '2', name: 'Pier' } as never })
  vi.spyOn(api, 'postQuickControlAction').mockResolvedValue({})
  // The project id equals the shortcut's id: 1 is in the current project, while 2 needs the
  // project query, which answers Pier.
  vi.spyOn(api, 'postQuickControlGetById').mockImplementation(async ({ quickControlId: id }) => ({
    data: { id, name: `Command ${id}`, projectId: id, summary: 'OFF', context: HEAT } as never,
  }))
})

/** Waits for the next question, gives what it says, and answers it. */
async function asked(answer: 'confirm' | 'cancel') {
  await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
  const [{ content = '', answer: say }] = openDialogs as unknown as [OpenDialog]
  say(answer)
  return content
}

test('a shortcut of another building names it, what it commands, and why nothing has happened', async () => {
  // No answer at all leads to the offer to retry; a refusal that carries an answer, as on the next
  // line, is shown in its own words.
  vi.mocked(api.postQuickControlGetById).mockRejectedValueOnce(new CallError('no answer'))
  vi.mocked(api.postQuickControlAction).mockRejectedValueOnce(new CallError('no', { errorMsg: 'The units are busy' }))
  const done = tap('2')
  await asked('confirm') // "Retry"
  expect(await asked('confirm')).toMatch(/^Pier\nCommand 2\n.*\n.*: ON \| Heat/)
  expect(await asked('confirm')).toBe('The units are busy')
  await done
  expect(api.postQuickControlAction).toHaveBeenCalledWith({ quickControlId: '2' })
  // The id was taken before the command was asked about, so a second run finds nothing waiting.
  await runWaitingShortcut()
  expect(openDialogs).toHaveLength(0)
})

test('the shortcut that was tapped last is the one that is asked about', async () => {
  const done = tap('1')
  await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
  // Both taps happen before the loop can go on, so it finds only 2 waiting.
  void tap('1') // the same one again
  void tap('2')
  await vi.waitFor(() =>
    expect(openDialogs.map(({ content }) => content)).toEqual([expect.stringMatching('Command 2')]),
  )
  openDialogs[0]!.answer('cancel')
  await done
  expect(api.postQuickControlAction).not.toHaveBeenCalled()
})

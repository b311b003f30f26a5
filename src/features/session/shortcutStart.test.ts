import { beforeEach, expect, test, vi } from 'vitest'
import { api, CallError } from '@/api/client'
import { openDialogs } from '@/shell/dialogs'
import { session } from '@/store/session'
import { dropShortcutQuestion, runWaitingShortcut } from './shortcutStart'

const phone = vi.hoisted(() => ({ waiting: undefined as string | undefined }))
vi.mock('@/shell/phone/launch', () => ({
  waitingShortcut: () => phone.waiting,
  shortcutTaken: (id: string) => phone.waiting === id && (phone.waiting = undefined),
}))
const tap = (id: string) => {
  phone.waiting = id
  dropShortcutQuestion()
  return runWaitingShortcut()
}

beforeEach(() => {
  vi.clearAllMocks()
  session.setToken('t')
  session.setProject({ id: '1', name: 'Tower' } as never)
  vi.spyOn(api, 'queryProjectById').mockResolvedValue({ data: { id: '2', name: 'Pier' } as never })
  vi.spyOn(api, 'postQuickControlAction').mockResolvedValue({})
  vi.spyOn(api, 'postQuickControlGetById').mockImplementation(async ({ quickControlId: id }) => ({
    data: { id, name: `Command ${id}`, projectId: id } as never,
  }))
})

test('a shortcut of another building names it, and waits while the line is broken', async () => {
  vi.mocked(api.postQuickControlGetById).mockRejectedValueOnce(new CallError('no answer'))
  await expect(tap('2')).rejects.toThrow()
  const done = runWaitingShortcut() // "Retry"
  await vi.waitFor(() => expect(openDialogs[0]?.content).toMatch(/^Pier\nCommand 2/))
  openDialogs[0]!.answer('confirm')
  await done
  expect(api.postQuickControlAction).toHaveBeenCalledWith({ quickControlId: '2' })
  await runWaitingShortcut()
  expect(openDialogs).toHaveLength(0)
})

test('the shortcut that was tapped last is the one that is asked about', async () => {
  const done = tap('1')
  await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
  void tap('1') // the same one again
  void tap('2')
  await vi.waitFor(() =>
    expect(openDialogs.map(({ content }) => content)).toEqual([expect.stringMatching('Command 2')]),
  )
  openDialogs[0]!.answer('cancel')
  await done
  expect(api.postQuickControlAction).not.toHaveBeenCalled()
})

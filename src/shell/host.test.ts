/*
 * Mounts the shell once and drives it through the functions that pages use, then reads the page
 * stack, the open dialogs, the focus and the `inert` marks to see who gets the back key. Stack,
 * dialogs and loading marks live in modules and outlast a test. So each test starts with a
 * relaunch to the home page, and has to close the questions and loading marks that it leaves
 * behind.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { h, ref } from 'vue'
import { dialogs, openDialogs } from './dialogs'
import { goBack, mayLeave } from './layers'
import { loading } from './notices'
import Overlay from './Overlay.vue'
import { useUnsaved } from './page'
import ShellHost from './ShellHost.vue'
import { painted } from './quiet'
import { loadPagesWith, open, relaunch, shell } from './stack'

/**
 * A loader shaped like a dynamic import. Its page is one button, so that it can take the focus and
 * `focused` can tell by the text which page has it.
 */
const page = (text: string) => async () => ({ default: { render: () => h('button', text) } })
const routes = () => shell.stack.map((one) => one.route)
const main = () => document.querySelector('main')!.getAttribute('inert')
const focused = () => document.activeElement?.textContent

beforeAll(() => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
  loadPagesWith({
    'pages/landing/index': page('landing'),
    'pages/zef/index': page('home'),
    'pages/help/index': page('help'),
    'pages/login/index_en': page('sign in'),
  })
  mount(ShellHost, { attachTo: document.body })
})
beforeEach(async () => {
  relaunch('pages/zef/index')
  await flushPromises()
  // Gives the focus a known place, so that a test can tell whether it came back there.
  document.querySelector<HTMLElement>('.frame button')!.focus()
})

const buttons = { cancelText: 'No', confirmText: 'Yes' }

test('a question takes the keys, and gives them back where they were', async () => {
  const answer = dialogs.confirm({ title: 'Off?', ...buttons })
  await flushPromises()
  expect(focused()).toContain('Off?')
  expect(main()).toBe('true')
  // `goBack` ends at the topmost layer, here the question, so the page beneath stays on the stack.
  await goBack()
  await flushPromises()
  expect([await answer, focused(), routes()]).toEqual(['closed', 'home', ['pages/zef/index']])
  expect(main()).toBe('false')
})

test('a question that comes up by itself takes no answer in its first second', async () => {
  const answered = vi.fn()
  void dialogs.confirm({ title: 'Run the shortcut?', sudden: true, ...buttons }).then(answered)
  await flushPromises()
  const row = document.querySelector('[data-dialog] .btn-row')!
  expect(row.getAttribute('inert')).toBe('true')
  // Real time passes here: the row is looked at again and again until it is released.
  await vi.waitFor(() => expect(row.getAttribute('inert')).toBe('false'))
  row.querySelectorAll('button')[1]!.click()
  await flushPromises()
  expect(answered).toHaveBeenCalledWith('confirm')
})

test('a question that comes up while something loads can be answered', async () => {
  const masks = () => document.querySelectorAll('.mask').length
  const done = loading('Saving')
  await flushPromises()
  expect(masks()).toBe(1)
  const answer = dialogs.confirm({ title: 'Yours or theirs?', ...buttons })
  await flushPromises()
  expect(masks()).toBe(0)
  await goBack()
  await answer
  await flushPromises()
  // The question only hid the mask. Its entry stays in the list until `done` is called, so it
  // shows again.
  expect(masks()).toBe(1)
  done()
})

test('the back key closes a question before the page that came beneath it', async () => {
  void dialogs.alert({ title: 'Done' })
  // Opened after the question, yet it comes beneath it: the first `goBack` takes the question and
  // leaves two routes, the second takes this page.
  open('pages/help/index')
  await flushPromises()
  await goBack()
  expect([openDialogs.length, routes().length]).toEqual([0, 2])
  await goBack()
  await flushPromises()
  expect([focused(), routes().length]).toEqual(['home', 1])
})

test('a question goes with the page that asked, but not with the start of the app', async () => {
  const answer = dialogs.confirm({ title: 'Off?', ...buttons })
  relaunch('pages/login/index_en')
  expect(await answer).toBe('closed')

  // A question asked on the landing page has to outlive the relaunch that leads from there to the
  // home page.
  relaunch('pages/landing/index')
  void dialogs.confirm({ title: 'Run the shortcut?', ...buttons })
  relaunch('pages/zef/index')
  expect(openDialogs).toHaveLength(1)
  await goBack()
})

test('behind a page that came above it a sheet keeps its place, and the focus finds back to what opened it', async () => {
  const opened = ref(false)
  const sheet = {
    render: () => [
      h('button', 'opener'),
      h(Overlay, { open: opened.value, onClose: () => (opened.value = false) }, () => h('input')),
    ],
  }
  loadPagesWith({
    'pages/zef/index': page('home'),
    'pages/help/index': async () => ({ default: sheet }),
    'pages/user/about/index': page('about'),
  })
  open('pages/help/index')
  await painted()
  await flushPromises()
  document.querySelector<HTMLElement>('[data-page="pages/help/index"] button')!.focus()
  opened.value = true
  await flushPromises()
  open('pages/user/about/index')
  await flushPromises()
  // `opened` is still true: the sheet is only taken out of the document while its page is covered,
  // and returns with it.
  expect(document.querySelector('#overlays input')).toBeNull()
  await goBack()
  await flushPromises()
  expect(document.querySelector('#overlays input')).not.toBeNull()
  // The sheet's page is in front again, so its layer counts and is closed before the page: two
  // routes remain.
  await goBack()
  await painted()
  expect([focused(), routes().length]).toEqual(['opener', 2])
})

test('what was filled in is asked about by whoever closes its page, also from above it, until it is as it was', async () => {
  const text = ref('')
  loadPagesWith({
    'pages/zef/index': page('home'),
    'pages/repair/index': async () => ({
      default: { setup: () => void useUnsaved(() => text.value), render: () => 'form' },
    }),
    'pages/help/index': page('help'),
  })
  open('pages/repair/index')
  await painted() // a new page is drawn after its frame
  await flushPromises()
  text.value = 'It drips'
  open('pages/help/index')
  await flushPromises()
  // Given the whole stack, `mayLeave` also asks the page beneath. By default it looks only at the
  // one in front, which is why the next `goBack` closes the help page without a question.
  const leaves = mayLeave(shell.stack)
  openDialogs[0]!.answer('cancel')
  expect(await leaves).toBe(false)
  await goBack()
  // Not awaited, since it ends only after the question has been answered below.
  void goBack()
  await flushPromises()
  expect([openDialogs.length, routes().length]).toEqual([1, 2])
  openDialogs[0]!.answer('closed')
  await flushPromises()
  // Back to the text that `useUnsaved` noted at setup, so nothing counts as changed and no
  // question comes.
  text.value = ''
  await goBack()
  expect(routes()).toEqual(['pages/zef/index'])
})

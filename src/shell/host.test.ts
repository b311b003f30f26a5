import { flushPromises, mount } from '@vue/test-utils'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { h } from 'vue'
import { dialogs, openDialogs } from './dialogs'
import { goBack } from './layers'
import ShellHost from './ShellHost.vue'
import { loadPagesWith, open, relaunch, shell } from './stack'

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
  const page = (text: string) => async () => ({ default: { render: () => h('button', text) } })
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
  document.querySelector<HTMLElement>('.frame button')!.focus()
})

test('a question takes the keys, and gives them back where they were', async () => {
  const answer = dialogs.confirm({ title: 'Off?' })
  await flushPromises()
  expect(focused()).toContain('Off?')
  expect(main()).toBe('true')
  await goBack()
  await flushPromises()
  expect([await answer, focused(), routes()]).toEqual(['closed', 'home', ['pages/zef/index']])
  expect(main()).toBe('false')
})

test('the back key closes a question before the page that came beneath it', async () => {
  void dialogs.alert({ title: 'Done' })
  open('pages/help/index')
  await flushPromises()
  await goBack()
  expect([openDialogs.length, routes().length]).toEqual([0, 2])
  await goBack()
  await flushPromises()
  expect([focused(), routes().length]).toEqual(['home', 1])
})

test('a question goes with the page that asked, but not with the start of the app', async () => {
  const answer = dialogs.confirm({ title: 'Off?' })
  relaunch('pages/login/index_en')
  expect(await answer).toBe('closed')

  relaunch('pages/landing/index')
  void dialogs.confirm({ title: 'Run the shortcut?' })
  relaunch('pages/zef/index')
  expect(openDialogs).toHaveLength(1)
  await goBack()
})

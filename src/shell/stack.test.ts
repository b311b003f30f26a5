/*
 * Drives the page stack through its exported functions and reads the result from the shared
 * `shell`, without drawing anything. `routes` shows the stack, while `kept` also sees tab pages
 * that rest outside it. The module's state outlives a test, so each one starts from a relaunch.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { dialogs, openDialogs } from './dialogs'
import { notices } from './notices'
import { addressOf, back, go, loadPagesWith, open, parseAddress, redirect, relaunch, shell, switchTab } from './stack'

const page = async () => ({ default: { render: () => null } })
const routes = () => shell.stack.map((one) => one.route.replace(/^pages\//, ''))
const kept = () => shell.drawn.filter((one) => one.moving !== 'out').map((one) => one.route.replace(/^pages\//, ''))

beforeEach(() => {
  // `leave` then drops a page immediately, so no test waits for the 240 ms timer.
  vi.stubGlobal('matchMedia', () => ({ matches: true })) // without movement pages go at once
  loadPagesWith({
    'pages/zef/index': page,
    'pages/zef-device/index': page,
    'pages/user/index': page,
    'pages/help/index': page,
    'pages/user/about/index': page,
  })
  notices.toast = undefined
  // This also clears the remembered address; otherwise an `open` could count as an echo of the
  // test before.
  relaunch('pages/zef/index')
})

test('pages lie on each other; the first one stays', () => {
  open('pages/help/index', { from: 'a b&c' })
  open('pages/user/about/index')
  back()
  expect(routes()).toEqual(['zef/index', 'help/index'])
  redirect('pages/user/about/index')
  expect(routes()).toEqual(['zef/index', 'user/about/index'])
  // Two pages are open, so min(9, 1) closes one; the next `back` finds nothing to close.
  back(9)
  back()
  expect(kept()).toEqual(['zef/index'])
})

test('two taps on the same thing open one page, and it can be opened again later', () => {
  open('pages/help/index', { id: 1 })
  open('pages/help/index', { id: 1 })
  expect(routes()).toHaveLength(2)
  // `back` forgets the last address, so the third tap opens the page although 500 ms have not
  // passed.
  back()
  open('pages/help/index', { id: 1 })
  expect(routes()).toHaveLength(2)
})

test('a tab page rests as it was left, other pages close', () => {
  const home = shell.stack[0]
  open('pages/help/index')
  switchTab('pages/zef-device/index')
  expect(kept()).toEqual(['zef/index', 'zef-device/index'])
  switchTab('pages/zef/index')
  expect(shell.stack[0]).toBe(home)
  relaunch('pages/user/index')
  expect(kept()).toEqual(['user/index'])
})

test('a page that is not built is never opened; nobody is left without a page', () => {
  open('pages/gpt-chat/index')
  expect(routes()).toEqual(['zef/index'])
  expect(notices.toast).toBeTruthy()
  // The route has no loader, so the first fallback that has one opens, without the query.
  relaunch('pages/lift/index', { id: 1 })
  expect(routes()).toEqual(['user/index'])
  go('/nowhere/at/all?x=1')
  expect(routes()).toEqual(['user/index'])
})

test('an address carries any text', () => {
  // Only undefined values are left out of an address, so the empty text must come back too.
  const query = { name: 'Büro 1 & 2 = #3?', empty: '' }
  expect(parseAddress(`#${addressOf({ route: 'pages/help/index', query })}`)).toEqual({
    route: 'pages/help/index',
    query,
  })
})

test('a question about one page does not wait above another that an address opens', async () => {
  const answer = dialogs.confirm({ title: 'Switch off?', cancelText: 'No', confirmText: 'Yes' })
  go('/pages/help/index')
  expect(openDialogs).toHaveLength(0)
  expect(await answer).toBe('closed')
})

/*
 * Mounts a home with a single card and checks how `provideHome` and `useHomeData` work together:
 * finding the project, loading, failing, and giving way to another home. The project module and
 * one cloud call are replaced, and both the replacements and the tests steer by the `cloud`
 * object. The session is the real one and is shared by all tests, so its project is cleared before
 * each.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { defineComponent, h, ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { CallError } from '@/api/client'
import { rights } from '@/config/rights'
import { newHooks, pageKey } from '@/shell/page'
import { loadPagesWith, shell } from '@/shell/stack'
import type { Project } from '@/store/keys'
import { session } from '@/store/session'
import { provideHome, useHomeData, type KindHome } from './home'

/**
 * Vitest moves `vi.mock` above the imports, so what its factories read has to be hoisted with
 * them.
 */
const cloud = vi.hoisted(() => ({ project: undefined as object | undefined, metered: true }))
vi.mock('@/features/projects/projects', () => ({
  askMeter: async () => undefined,
  enter: async (found: Project) => {
    // A model that differs from the one before `enter` is what makes `arrive` take the home for
    // misplaced.
    if (!cloud.metered) session.setModel('ywmodel')
    session.setProject(found)
  },
  resolveProject: async () => cloud.project,
}))
vi.mock('@/api/client', async (original) => ({
  ...(await original<object>()),
  api: { getFaultUnread: async () => ({ data: [] }) },
}))

const project = (id: string) => ({ id, code: id, name: id, projectType: '129' }) as Project
const asks = vi.fn()
const kind: KindHome = {
  name: 'page.home.shortcuts',
  usage: { page: 'HOME', prefix: 'ZEF' },
  cards: () => null,
  asks: [asks],
}

/** A home with one card, whose answers the test gives. The card comes once `there` is true. */
function home(ask: (project: Project) => Promise<{ data?: string | null }>, there = ref(true)) {
  // Assigned in the setup of `Home`, which `mount` runs before it returns; `engine` is therefore
  // set when it is handed out.
  let engine!: ReturnType<typeof provideHome>
  const Card = defineComponent(() => {
    const { data, failed, ready } = useHomeData(ask as never)
    // A failure is named before readiness, so a card that keeps old data after a failed reload
    // reads "a failed".
    return () => `${String(data.value)} ${failed.value ? 'failed' : ready.value ? 'ready' : 'waits'}`
  })
  const Home = defineComponent(() => {
    engine = provideHome(kind, { filter: '129', mode: '129' })
    return () => there.value && h(Card)
  })
  const shown = ref(true)
  const page = { route: '', query: {}, shown, onTop: shown, scroller: ref(undefined), hooks: newHooks() }
  const wrapper = mount(Home, { global: { provide: { [pageKey as symbol]: page } } })
  return { wrapper, engine, shown }
}

enableAutoUnmount(afterEach)
// Without a project in the session, `load` has to go through `resolveProject`, which answers with
// project a unless a test says otherwise.
beforeEach(() => {
  session.setProject(undefined)
  cloud.project = project('a')
})

it('keeps the last figures of the same project when a reload fails, and drops those of another one', async () => {
  let fails = false
  const { wrapper, engine } = home(async ({ id }) => {
    if (fails) throw new CallError('no answer')
    return { data: id }
  })
  expect(await engine.load()).toBe('loaded')
  expect(wrapper.text()).toBe('a ready')
  fails = true
  expect(await engine.load()).toBe('failed')
  expect(wrapper.text()).toBe('a failed')
  expect(engine.blank.value).toBe(false)
  // The data still belongs to project a, so `run` clears it before asking. The ask fails again,
  // which leaves the card with nothing, and only then is the home blank.
  session.setProject(project('b'))
  await engine.load()
  expect(wrapper.text()).toBe('undefined failed')
  expect(engine.blank.value).toBe(true)
})

it('also fills a card that comes after the others have been asked for', async () => {
  const there = ref(false)
  const { wrapper, engine } = home(async ({ id }) => ({ data: id }), there)
  await engine.load()
  // The first round is over and did not include this card; `join` sees that loading has begun and
  // runs it at once.
  there.value = true
  await flushPromises()
  expect(wrapper.text()).toBe('a ready')
})

it('takes an answer without data for an answer', async () => {
  // The missing data is stored as null, while undefined means not answered yet; `ready` tells the
  // two apart.
  const { wrapper, engine } = home(async () => ({}))
  await engine.load()
  expect(wrapper.text()).toBe('null ready')
})

it('says that there is no project, and asks nothing of it', async () => {
  const ask = vi.fn(async () => ({ data: 'x' }))
  cloud.project = undefined
  const { engine } = home(ask)
  await engine.load()
  expect(engine.state.value).toBe('none')
  expect(ask).not.toHaveBeenCalled()
})

it('leaves the project alone that was chosen while it looked for the last one', async () => {
  const { wrapper, engine } = home(async () => ({ data: 'x' }))
  // Not awaited: `load` stops at `resolveProject`, and the home is unmounted before it goes on.
  // `arrive` must then return before `enter`, which would put project a in place of the chosen
  // one.
  const loading = engine.load()
  wrapper.unmount()
  session.setProject(project('chosen'))
  await loading
  await flushPromises()
  expect(session.project.value?.id).toBe('chosen')
})

it('gives way to the home that the project has, but not while a page that was opened meanwhile lies above', async () => {
  loadPagesWith({ 'pages/zef/index': () => ({ default: {} }) })
  session.setPermissions(rights.openEnergyHome.codes)
  // The model before entering; `enter` changes it to another one because `metered` is false.
  session.setModel('nhmodel')
  cloud.metered = false
  const { engine, shown } = home(async () => ({ data: 'x' }))
  // While the page is hidden, `misplaced` is set but its watcher does not relaunch; it does so
  // once `shown` turns true.
  shown.value = false
  await engine.load()
  await flushPromises()
  expect(shell.stack).toHaveLength(0)
  shown.value = true
  await flushPromises()
  expect(shell.stack.map(({ route }) => route)).toEqual(['pages/zef/index'])
})

it('asks its questions only while it is seen', async () => {
  vi.useFakeTimers()
  // The project is known from the start and `load` is not called, so the questions can come only
  // from the page being shown.
  session.setProject(project('a'))
  asks.mockClear()
  const { shown } = home(async () => ({ data: 'x' }))
  // Hidden before the phone is quiet: the callback looks at `shown` again when its turn comes and
  // asks nothing.
  shown.value = false // somebody is quick
  await vi.advanceTimersByTimeAsync(2000)
  expect(asks).not.toHaveBeenCalled()
  shown.value = true
  await vi.advanceTimersByTimeAsync(2000)
  expect(asks).toHaveBeenCalledTimes(1)
  vi.useRealTimers()
})

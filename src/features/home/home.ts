import {
  computed,
  inject,
  onScopeDispose,
  provide,
  ref,
  shallowReactive,
  shallowRef,
  watch,
  type FunctionalComponent,
  type InjectionKey,
  type Ref,
} from 'vue'
import type { Envelope } from '@/api/calls'
import { api, CallError } from '@/api/client'
import { keepFresh } from '@/api/fresh'
import { newest } from '@/api/newest'
import { usage } from '@/api/usage'
import type { Route } from '@/config/pages'
import { askMeter, enter, resolveProject, type ProjectKind } from '@/features/projects/projects'
import { lookAround } from '@/features/session/place'
import { t, type TextKey } from '@/locale'
import { toast } from '@/shell/notices'
import { pulse } from '@/shell/phone/haptics'
import { painted, whenQuiet } from '@/shell/quiet'
import { onPageShow, onPullDown, usePage } from '@/shell/page'
import type { PullEnd } from '@/shell/pull'
import { relaunch } from '@/shell/stack'
import { stored } from '@/shell/storage'
import type { Project } from '@/store/keys'
import { homeOf, session, showTabs } from '@/store/session'
import { same } from '@/utils/same'

/** How high each card was when a home was last seen, in px, by its title. */
export const heights = stored<Record<string, number>>('home_heights')

/** What the home of a kind of equipment consists of; the kind's `home.ts` gives it. */
export interface KindHome {
  /** the kind's name */
  name: TextKey
  usage: {
    /** its name in the usage events */
    page: string
    /** whether it is counted: the first time or each time that it is shown, with how long that took, or as it opens */
    looks?: 'first' | 'each' | 'untimed'
    /** what the keys of taps begin with; without it none is counted */
    prefix?: string
    /** a tap on the project's name is counted, too */
    projects?: boolean
  }
  /** the cards, from top to bottom */
  cards: FunctionalComponent
  /** the weather that matters here, from the weather service's text */
  weather?: (text?: string) => string
  /** shows a welcome */
  greets?: boolean
  /** reminds companies that are not verified yet; "asked": only where the cloud's settings speak of it */
  certifies?: boolean | 'asked'
  /** its first-launch guide, which can be seen again */
  guide?: Route
  /** one of its cards tells of new faults; otherwise the phone vibrates for them */
  prompts?: boolean
  /** called whenever the home comes to the front, to ask the user something if need be */
  asks?: readonly ((project: Project) => unknown)[]
}

interface Load {
  run(): Promise<void>
  /** not a card, such as the weather: the home is `blank` if all cards are empty, whatever this has */
  aside: boolean
  failed: Readonly<Ref<boolean>>
  data: Readonly<Ref<unknown>>
}

interface Home {
  kind: KindHome
  /** adds something to load; gives what takes it out again */
  join(load: Load): () => void
  /** why the cloud refuses, in its own words */
  reason: Ref<string | undefined>
  project: Readonly<Ref<Project | undefined>>
}
const homeKey: InjectionKey<Home> = Symbol('home')

function useHome(): Home {
  const home = inject(homeKey)
  if (!home) throw new Error('a card of a home was used outside a home')
  return home
}

export const useKind = () => useHome().kind

/** Counts a tap on the home; cards use it. */
export function useClicks() {
  const { page: pageId, prefix } = useHome().kind.usage
  return (key: string, name: string, detailId?: string | number) =>
    prefix &&
    usage.record('bav2b_click', {
      pageId,
      key: `${prefix}_${key}`,
      name,
      ...(detailId === undefined ? {} : { detailId }),
    })
}

/**
 * What a card shows of the current project. The last answer stays on screen while a new one is asked for. `take` hears
 * each answer that counts; `ask` itself writes nothing.
 */
export function useHomeData<T>(
  ask: (project: Project) => Promise<Envelope<T>>,
  { aside = false, take }: { aside?: boolean; take?(data: T, project: Project): void } = {},
) {
  const { join, project, reason } = useHome()
  const data = shallowRef<T | null>()
  const failed = ref(false)
  let of: string | undefined // the project that the data belongs to
  const latest = newest()

  async function run() {
    const now = project.value
    if (!now) return
    const counts = latest.begin()
    if (of !== now.id) data.value = undefined
    failed.value = false
    try {
      const answer = await ask(now)
      if (!counts()) return
      const told = answer.data ?? null
      if (!same(data.value, told)) data.value = told
      if (told !== null) take?.(told, now)
      of = now.id
    } catch (error) {
      if (counts()) failed.value = true
      if (!(error instanceof CallError)) throw error
      reason.value = error.answer?.errorMsg
    }
  }
  onScopeDispose(join({ run, aside, failed, data }))
  return {
    data,
    /** has been answered, be it with nothing */
    ready: computed(() => data.value !== undefined),
    failed,
    run,
  }
}

/** The engine of every home: finds the project, then has all cards load side by side. */
export function provideHome(kind: KindHome, projects: ProjectKind) {
  const loads = shallowReactive(new Set<Load>())
  const project = session.project
  const state = ref<'settling' | 'ready' | 'none' | 'failed'>(project.value ? 'ready' : 'settling')
  const reason = ref<string>()
  provide(homeKey, { kind, join, project, reason })
  showTabs()

  let begun = false
  /** The first card is what people look for: it is asked for and drawn before the others need the phone. */
  const runAll = keepFresh(async (_, further) => {
    begun = true
    const [first, ...others] = [...loads].sort((a, b) => Number(a.aside) - Number(b.aside))
    const asked = first?.run()
    await painted()
    await Promise.all([asked, ...others.map((load) => further(load.run))])
  })

  /** A card whose code arrives after the others have been asked for asks by itself. */
  function join(load: Load) {
    loads.add(load)
    if (begun) void load.run().then(() => load.failed.value && runAll.missed())
    return () => void loads.delete(load)
  }

  let left = false
  onScopeDispose(() => (left = true))
  const { shown, route } = usePage()
  /** the right to the energy home may be taken away while it is open: the other home takes its place */
  const barred = computed(() => route === session.row.value?.energyHome?.home && !session.can('openEnergyHome'))
  function leave() {
    if (!barred.value || !shown.value) return
    toast(t('page.zef.energy.noRight'))
    relaunch(homeOf(session.kind.value ?? 'zef'))
  }
  watch([barred, shown], leave, { immediate: true })
  /** the project that was found cannot have the energy home; a page that was opened meanwhile stays above it */
  const misplaced = ref(false)
  watch([misplaced, shown], () => misplaced.value && shown.value && relaunch(homeOf(session.kind.value ?? 'zef')))

  /** Finds the project of somebody who stands in none yet. False if the home is no longer the place to be. */
  async function arrive(): Promise<boolean> {
    const found = await resolveProject(projects)
    if (left) return false // another project was chosen meanwhile
    state.value = found ? 'ready' : 'none'
    if (!found) return false
    const before = session.model.value
    await enter(found)
    misplaced.value = session.model.value !== before
    if (misplaced.value) return false
    if (shown.value) callAttention(found) // when the page was shown, no project was known
    return !left
  }

  async function load(): Promise<PullEnd> {
    if (barred.value) return 'loaded'
    try {
      if (!project.value && !(await arrive())) return 'loaded'
    } catch (error) {
      state.value = 'failed'
      if (!(error instanceof CallError)) throw error
      return 'failed'
    }
    if (session.row.value?.energyHome) void askMeter(project.value!.id).catch(() => undefined)
    await runAll()
    return [...loads].some(({ failed }) => failed.value) ? 'failed' : 'loaded'
  }

  function callAttention(now: Project) {
    if (!kind.prompts)
      void api
        .getFaultUnread({ projectId: now.id }, { quiet: true })
        .then(({ data }) => data?.length && pulse())
        .catch(() => undefined)
    for (const ask of kind.asks ?? []) ask(now)
  }
  onPageShow(() => {
    const now = project.value
    // whoever has gone on by then is asked when they come back
    if (now) whenQuiet(() => !left && shown.value && callAttention(now))
  })
  onPullDown(async () => {
    const [went] = await Promise.all([load(), lookAround()])
    return went
  })

  return {
    project,
    /** "none": there is no project that the user may see */
    state,
    reason,
    /** no card has anything to show */
    blank: computed(() => {
      const cards = [...loads].filter(({ aside }) => !aside)
      return cards.length > 0 && cards.every(({ failed, data }) => failed.value && data.value === undefined)
    }),
    load,
  }
}

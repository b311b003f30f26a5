/*
 * Plays random stories of one user with two phones and checks that this phone never changes its
 * project without a word. In each step something may happen elsewhere, then the user comes back to
 * the app in one of several ways, and the screen, the messages and the open dialog are compared
 * with what `here`, `news` and `told` lead one to expect. If a dialog says that the project is out
 * of reach, it is confirmed, and the next step starts from wherever that leads. `./prove` has to
 * be imported first, since it puts the screen in place before anything else loads.
 */
import './prove'
import { beforeAll, expect, test } from 'vitest'
import { watch } from 'vue'
import type { User } from '@/api/calls/account'
import { keepLooking, lookAround } from '@/features/session/place'
import { openDialogs } from '@/shell/dialogs'
import { notices } from '@/shell/notices'
import { open, relaunch, shell, switchTab } from '@/shell/stack'
import { restart } from '@/shell/start'
import { session } from '@/store/session'
import { asked, person } from '../cloud/asked'
import { sites } from '../cloud/projects'
import { seed as sow } from '../cloud/seed'
import { diceOf } from './dice'
import { many } from './many'
import { all, begin, leave, pass, pull, route, tap } from './phone/phone'

const STEPS = 12
const TOWER = '1001'
/** commands that name their project, and the calls that switch machines */
const COMMANDS = /control|shortcut|quick/i
const HOME = 'pages/zef/index'

beforeAll(keepLooking)

/** Somebody uses two phones: on one they stay, on the other they choose other projects and companies. */
async function sequence(seed: number) {
  sow('en')
  // All chance has to come from these dice, or the seed in the message would not repeat the story.
  const dice = diceOf(seed)
  const story: string[] = []
  const said: string[] = []
  const wrongIf = (wrong: boolean, text: string) => {
    if (wrong) throw new Error(`${text}\n\nSEED=${seed} does it again, for two phones:\n${story.join('\n')}`)
  }
  const who = person('marta')
  // Made once: `loss` takes a project out of `sites` but not out of this list, so the other phone
  // may still ask for one that is gone.
  const own = [...sites.values()].filter(({ kind, tenantId }) => kind === 'zef' && tenantId === who.currentTenantId)
  for (const site of own) site.holds = { indoor: 3 }
  const stop = watch(
    () => notices.toast,
    (now) => now && said.push(now.text),
    { flush: 'sync' },
  )
  await begin(who, sites.get(TOWER)!, 'zef', HOME, undefined, {
    does: () => ({ there: 20, back: 20 }),
    heard: (name, { projectId }) =>
      wrongIf(
        COMMANDS.test(name) && !!projectId && String(projectId) !== session.project.value?.id,
        `${name} was sent for project ${String(projectId)}`,
      ),
  })
  session.setUser({ userId: who.id, userName: who.name, currentTenantId: who.currentTenantId } as User)
  await pass(3000)
  void lookAround() // nothing has happened elsewhere yet
  await pass(1000)

  // The project that this phone should show. It changes only after a dialog was confirmed.
  let here = TOWER
  /** the project that the other phone has chosen, if it is another one, and the one of which this phone has told */
  let news: string | undefined
  let told: string | undefined

  const elsewhere = {
    async project() {
      const { id, name } = dice.of(own)
      const { success } = await asked('saveLastProject', { projectId: id, mode: '129' }, who)
      // A refused choice changes nothing, and choosing the project that is open here is no news.
      if (success) news = id === here ? undefined : name
      return `the other phone chooses ${name}`
    },
    async company() {
      const tenantId = dice.of(who.memberships).tenantId
      await asked('changeTenant', { tenantId }, who)
      return `the other phone works for ${tenantId}`
    },
    async loss() {
      // The tower is never taken away, so one project always remains in `sites`.
      if (here === TOWER || !sites.has(here)) return 'the other phone rests'
      sites.delete(here)
      return `project ${here} is gone`
    },
  }
  /** what brings the user back to where they are; `looks`: they hear what has happened elsewhere */
  const ways: readonly { weight: number; looks?: boolean; text: string; go(): unknown }[] = [
    {
      weight: 3,
      looks: true,
      text: 'takes up the phone',
      async go() {
        shell.inFront = false
        await pass(60_000)
        shell.inFront = true
      },
    },
    { weight: 2, looks: true, text: 'changes the theme', go: () => restart() },
    { weight: 2, text: 'comes back to the home', go: () => relaunch(HOME) },
    { weight: 1, text: 'looks at the devices', go: () => switchTab('pages/zef-device/index') },
    {
      weight: 2,
      looks: true,
      text: 'pulls the home',
      async go() {
        switchTab(HOME)
        await pass(1000)
        await pull()
      },
    },
    {
      weight: 3,
      text: 'taps the current project in the list',
      async go() {
        open('pages/project-list/index')
        await pass(1500)
        const [current] = all('[aria-current]')
        if (current) await tap(current)
      },
    },
  ]

  for (let step = 0; step < STEPS; step++) {
    // `project` stands here twice and so has two chances in five.
    const move = dice.of(['project', 'project', 'company', 'loss', 'none'] as const)
    if (move !== 'none') story.push(await elsewhere[move]())
    const way = dice.weighed(ways)!
    story.push(`this one ${way.text}`)
    // Cleared just before the user comes back, so that only messages of this step count.
    said.length = 0
    await way.go()
    await pass(5000)

    const [dialog] = openDialogs
    // This holds with a dialog open too: the project may not change before the answer.
    wrongIf(session.project.value?.id !== here, `it went to ${session.project.value?.name} without a word`)
    // A project that is gone gives undefined here and so counts as out of reach, like one of
    // another company.
    const possible = sites.get(here)?.tenantId === who.currentTenantId
    if (way.looks) wrongIf(!possible && !dialog, `nobody says that ${here} cannot be seen any more`)
    if (possible) wrongIf(!!dialog, `it says “${dialog?.content}”`)
    if (possible && way.looks) {
      // Each piece of news is told once. With `news` A and `told` undefined it must be said; in
      // the next step both are A, and it must not be. Without news, silence is right.
      const says = said.some((text) => news && text.includes(news))
      wrongIf(
        says !== (news !== told && !!news),
        `it ${says ? 'repeats' : 'never says'} that ${news} was chosen elsewhere`,
      )
      told = news
    }
    if (route() === HOME) {
      const shown = all('.project')[0]?.textContent
      wrongIf(!shown?.includes(session.project.value!.name), `the home is called ${shown}`)
    }
    if (!dialog) continue
    story.push(`  it says “${dialog.content}”`)
    dialog.answer('confirm')
    await pass(5000)
    wrongIf(!session.project.value || openDialogs.length > 0, 'it does not arrive anywhere')
    here = session.project.value!.id
    // News is measured against the project that is open, so it starts afresh with the new one.
    news = told = undefined
    story.push(`  and goes to ${session.project.value!.name}`)
    wrongIf(sites.get(here)?.tenantId !== who.currentTenantId, 'which is not there')
  }
  stop()
  leave()
  return story.length
}

// The checks are in `sequence`, which throws; the number only shows that stories were played.
test('whoever has the app open stays where they are, and is told if that is no longer possible', async () => {
  expect((await many(40, sequence)).length).toBeGreaterThan(0)
}, 36_000_000)

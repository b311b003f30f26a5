/*
 * Checks that the step which makes a command stores just what it shows. A small page stands in for
 * a real one: it reads `asked` for what to open, and its Save button makes the step hand its
 * result to `made`. Each sequence opens that page four times, and feeds `made` back in as the
 * command to change. What the page shows is read before each save and compared with what was
 * stored.
 */
import './phone/screen'
import { expect, test, vi } from 'vitest'
import { h, ref, shallowRef } from 'vue'
import Page from '@/components/Page.vue'
import type { KindId } from '@/config/kinds'
import CommandStep from '@/features/schedules/commands/CommandStep.vue'
import type { ScheduleKind } from '@/features/schedules/kind'
import type { DraftCommand } from '@/features/schedules/wizard/draft'
import { schedules as coils } from '@/kinds/fengjipanguan/schedule'
import { schedules as pumps } from '@/kinds/heatPump/scheduleKind'
import { schedules as rooms } from '@/kinds/zef/schedule'
import { person } from '../cloud/asked'
import { buildingOf } from '../cloud/building/units'
import { sites } from '../cloud/projects'
import { seed } from '../cloud/seed'
import { diceOf } from './dice'
import { all, begin, one, pass, slide, tap } from './phone/phone'
import { sorted } from './reading/meant'
import { shownCommands } from './reading/seen'

/** A page on which one command of a schedule is made, or changed if there is one. */
const asked = shallowRef<{ kind: ScheduleKind; type: string; units: never[]; command?: DraftCommand }>()
let made: DraftCommand | undefined
const stored = () => made?.items ?? []
vi.mock('../src/pages/test/index.vue', () => ({
  default: {
    // `vi.mock` is hoisted above the imports, so the variables of this file are touched only in
    // here, once the page opens. `asked` must be set by then.
    setup() {
      const { kind, ...ask } = asked.value!
      const step = ref<{ save(): void }>()
      const compose = () =>
        h(CommandStep, {
          ...ask,
          ref: step,
          spec: kind.types[ask.type]!,
          commands: [],
          onDone: (done) => (made = done),
        })
      const save = () => h('button', { class: 'btn wide', onClick: () => step.value!.save() }, 'Save')
      return () => h(Page, { title: 'Command' }, { default: compose, foot: save })
    },
  },
}))

/**
 * The last three rows share a site, so the same machines are tried under three types: the type
 * comes from this table, not from the machine.
 */
const WHERE: [type: string, kind: ScheduleKind, who: string, site: string, project: KindId][] = [
  ['indoor', rooms, 'marta', '1001', 'zef'],
  ['AC_FCU', coils, 'frida', '1008', 'fengjipanguan'],
  ['heatingUnit', pumps, 'otto', '1211', 'heatPump'],
  ['heatingWaterUnit', pumps, 'otto', '1211', 'heatPump'],
  ['moduleUnit', pumps, 'otto', '1211', 'heatPump'],
]
const { SEQUENCES = 100 } = process.env

test.each(WHERE)(
  'a schedule for %s stores what its command shows',
  async (type, kind, who, id, project) => {
    seed('en')
    const site = sites.get(id)!
    const building = buildingOf(site)
    const some = [...building.units.values()].slice(0, 8)
    const units = some.map((unit) => ({ nid: unit.nid, name: unit.name, type, vrfIndoorTypeName: unit.type.name }))
    let changed = 0
    for (let i = 1; i <= Number(SEQUENCES) / 5; i++) {
      // The seed is the number of the sequence, which a failure prints together with the story, so
      // the same taps can be drawn again.
      const dice = diceOf(i)
      const story: string[] = []
      made = undefined
      // First a new command saved untouched, then six taps, then the stored one opened and saved
      // untouched, then six taps more.
      for (const taps of [0, 6, 0, 6]) {
        const before = made && sorted(stored())
        asked.value = { kind, type, units: units as never[], command: made }
        await begin(person(who), site, project, 'pages/test/index', undefined, { does: () => ({ there: 9, back: 9 }) })
        await pass(500)
        for (let n = 0; n < taps; n++) {
          const piece = dice.of(all('.option, .step, .switch, input').filter((one) => one.closest('[data-command]')))
          story.push(`${piece.closest('[data-command]')!.getAttribute('data-command')} "${piece.textContent.trim()}"`)
          if (piece.localName === 'input') await slide(piece, dice)
          else await tap(piece)
        }
        // `onOff` is added by hand, as the stored command is expected to hold it besides what the
        // page shows.
        const shown = sorted([{ name: 'onOff', value: '1' }, ...shownCommands(some[0]!.family)])
        await tap(one('.btn.wide')!)
        story.push(`saved ${sorted(stored())}`)
        expect(sorted(stored()), `${i}\n${story.join('\n')}`).toBe(shown)
        // Only the first pass has no `before`. The third must give back what the second stored;
        // the second and fourth count as changed if they differ.
        if (!before) expect(stored().length, 'a new one says everything').toBeGreaterThan(1)
        else if (!taps) expect(shown, 'as it was stored').toBe(before)
        else if (before !== shown) changed++
      }
    }
    // With 100 sequences `i` runs to 20, and each has two passes with taps: of these 40, at least
    // 21 must change something.
    expect(changed, 'it can be set').toBeGreaterThan(Number(SEQUENCES) / 5)
  },
  36_000_000,
)

import '../prove'
import { writeFileSync } from 'node:fs'
import { test, vi } from 'vitest'
import { watch } from 'vue'
import { endpoints } from '@/api/endpoints'
import { goBack } from '@/shell/layers'
import { notices } from '@/shell/notices'
import { top } from '@/shell/stack'
import { person } from '../../cloud/asked'
import { buildingOf } from '../../cloud/building/units'
import { begin, near, pass, route, tap } from '../phone/phone'
import { uppermost } from '../phone/twin'
import { newSite, pagesOf, PEOPLE } from './people'
import { tour } from './tour'

// For `npm run said`: writes down what the pages of a kind say, ask the cloud and change, when somebody looks around.
const { SAID_OF, SAID_TO } = process.env

test.each(PEOPLE.filter(([kind]) => kind === SAID_OF))(
  'what the pages of %s say',
  async (kind, _, who, id, holds) => {
    const site = newSite(id, holds)
    const lines: string[] = []
    // signatures of addresses are new each time
    const note = (line: string) => void lines.push(`${route()}\t${line.replace(/sign=\w+/, 'sign=…')}`)
    const watched = watch(
      () => notices.toast?.text,
      (text) => text && note(`tells: ${text}`),
      { flush: 'sync' },
    )
    await tour(pagesOf(kind), {
      async come(page) {
        await begin(person(who), site, kind, page, [...buildingOf(site).units.keys()][0], {
          does: () => ({ there: 1, back: 1 }),
          asked: (name, ask) => note(`${endpoints[name].changes ? 'sends' : 'asks'}: ${name} ${JSON.stringify(ask)}`),
        })
        await pass(300)
        await vi.dynamicImportSettled()
        await pass(1500)
      },
      see() {
        const { asker: _asker, ...query } = top()!.query
        if (Object.keys(query).length) note(`is opened with ${JSON.stringify(query)}`)
        // each text stands with the one before it: two figures that have changed places show
        uppermost().forEach((words, i, all) => note(i ? `${all[i - 1]} › ${words}` : words))
      },
      async decline() {
        const no = near('.sheet-head')[0]?.children[0] ?? near('.btn.line')[0]
        if (no) await tap(no)
        else void goBack()
        await pass(600)
      },
      begin: async () => undefined,
    })
    watched()
    writeFileSync(SAID_TO!, lines.join('\n'))
  },
  1_200_000,
)

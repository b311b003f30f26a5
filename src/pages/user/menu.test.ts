/*
 * Checks which menu entries each kind of equipment gets, and in what order. Each row passes a kind
 * and a set of facts through `shownEntries` and compares the keys of the texts.
 */
import { expect, test, vi } from 'vitest'
import type { KindId } from '@/config/kinds'
import { entriesAbove, entriesBelow, shownEntries, type MenuFacts } from './menu'

// Fixes the market, so the lists don't change with the settings of the build under test.
vi.mock('@/config/build', () => ({ isDomestic: true }))

/**
 * `energyHome` stays false even here; a row of its own turns it on and expects one more entry.
 */
const everything: MenuFacts = { can: () => true, manages: true, energyHome: false, help: true }
/**
 * What remains with these facts depends on the kind alone: for `zef`, two entries.
 */
const nothing: MenuFacts = { can: () => false, manages: false, energyHome: false, help: false }

// The kind limits the menu even when the facts allow everything: `lift` and `heatPump` still get
// two entries.
test.each<[KindId, MenuFacts, string[]]>([
  [
    'zef',
    everything,
    [
      'page.user.permission',
      'page.user.afterService',
      'page.zef.device.topology',
      'page.user.helpCenter',
      'page.user.setting',
    ],
  ],
  ['zef', nothing, ['page.zef.device.topology', 'page.user.setting']],
  [
    'zef',
    { ...nothing, energyHome: true },
    ['page.zef.device.topology', 'page.user.jienengceluepeizhi', 'page.user.setting'],
  ],
  [
    'zir',
    everything,
    [
      'page.user.permission',
      'page.user.afterService2',
      'page.zef.device.topology2',
      'page.user.helpCenter',
      'page.user.faultNotify2',
      'page.user.setting',
    ],
  ],
  [
    'water',
    everything,
    [
      'page.user.afterService',
      'page.flowMange.checkTitle',
      'page.message.notification',
      'page.user.setting',
      'page.home.report',
    ],
  ],
  ['heatPump', everything, ['page.user.faultNotify', 'page.user.setting']],
  ['lift', everything, ['page.user.sevices', 'page.user.setting']],
  ['fengjipanguan', everything, ['page.user.permission', 'page.zef.device.topology', 'page.user.setting']],
])('%s', (kind, facts, texts) => {
  // The entries above come first, so an expected list runs through both parts in turn.
  const shown = [...shownEntries(entriesAbove, kind, facts), ...shownEntries(entriesBelow, kind, facts)]
  expect(shown.map(({ text }) => text)).toEqual(texts)
})

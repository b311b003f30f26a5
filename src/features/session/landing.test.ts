/*
 * Tries the order in which decide looks: a known wanted kind, the kind of the last project's type,
 * the stored kind, then a sole permitted one.
 */
import { expect, test } from 'vitest'
import { decide, type Found } from './landing'

// Only the stored kind is checked against permitted: 'lift' in the first row and 'heatPump' for
// '203' win without being in it.
test.each<[what: string, found: Found, kind: string | undefined]>([
  ['a kind chosen elsewhere wins', { wanted: 'lift', lastType: 129, permitted: ['zef'] }, 'lift'],
  ['an unknown one does not', { wanted: 'boat', lastType: '129', permitted: ['zef'] }, 'zef'],
  ['the last project tells the kind', { lastType: '203', stored: 'zef', permitted: ['zef'] }, 'heatPump'],
  ['an older code of it too', { lastType: 135, permitted: ['heatPump'] }, 'heatPump'],
  ['no last project: choose', { stored: 'zef', permitted: ['zef'] }, undefined],
  [
    'an integrated project: the kind of the last time',
    { lastType: 'zir', stored: 'zir', permitted: ['zef', 'zir'] },
    'zir',
  ],
  ['… unless it is no longer permitted', { lastType: 'zir', stored: 'zir', permitted: ['zef', 'lift'] }, undefined],
  ['… or the only one', { lastType: 'zir', permitted: ['zir'] }, 'zir'],
])('%s', (_what, found, kind) => expect(decide(found)).toBe(kind))

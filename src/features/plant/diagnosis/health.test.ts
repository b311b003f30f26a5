/*
 * Pins the edges of the bands: a shared bound belongs to the lower band.
 */
import { expect, it } from 'vitest'
import { bandOf } from './health'

it.each([
  [0, 'bad'],
  [20, 'bad'],
  [20.01, 'medium'],
  [70, 'medium'],
  [70.01, 'good'],
  [100, 'good'],
  [100.5, undefined],
  [-1, undefined],
  [null, undefined],
])('a score of %s is %s', (score, level) => expect(bandOf(score)?.[0]).toBe(level))

/*
 * Covers the three ways in which `settings` completes addresses: an origin with a port, where
 * `:+1` turns 5210 into 5211, one without, and none at all; a complete DICT_URL stays as it is.
 */
import { expect, it } from 'vitest'
import { settings } from './settings'

it.each([
  ['http://localhost:5210', 'http://localhost:5210/api/', 'http://localhost:5211/api/', 'http://localhost:5210/map'],
  ['https://cloud.example', 'https://cloud.example/api/', 'https://cloud.example/api/', 'https://cloud.example/map'],
  [undefined, '/api/', ':+1/api/', '/map'],
])('everything without an address of its own begins at %s', (ORIGIN, en, eu, map) => {
  const { ADDRESSES, MAP_URL, DICT_URL } = settings({ ORIGIN, DICT_URL: 'https://dict.example' }, '')
  expect([ADDRESSES.en, ADDRESSES.eu, MAP_URL, DICT_URL]).toEqual([en, eu, map, 'https://dict.example'])
})

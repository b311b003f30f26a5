/*
 * Checks which names are allowed, and how texts are measured and shortened.
 */
import { expect, it } from 'vitest'
import { countNameLength, cutAt, regName, simplifyStr } from './names'

it.each([
  ['A3-会议室#1!&', true],
  ['', false],
  ['Room 1', false],
  ['a/b', false],
  ['é', false],
  ['😀', false],
  ['ab\n', false],
])('allows the name %j: %s', (name, allowed) => expect(regName.test(name)).toBe(allowed))

it.each([
  ['A#会', 4],
  ['', 0],
  ['😀', 4],
])('counts %j as %i', (name, length) => expect(countNameLength(name)).toBe(length))

// 24 narrow letters fill the width of 12 exactly; with a 25th, the 24th gives way to the dots.
it.each([
  ['a'.repeat(24), 12, 'a'.repeat(24)],
  ['a'.repeat(30), 12, `${'a'.repeat(23)}...`],
  ['会'.repeat(13), 12, `${'会'.repeat(11)}...`],
  ['会议', 0, '...'],
  ['', 12, ''],
])('shortens %j to %i', (text, limit, short) => expect(simplifyStr(text, limit)).toBe(short))

// In the second row " wing" takes 5 of 13, which leaves 8 for "Halls, o". The emoji counts 4 and
// is dropped whole, never split.
it.each([
  ['Night set-back', 14, 5, 'Night'],
  ['Halls, old wing', 10, 13, 'Halls, o wing'], // "old" was typed in the middle
  ['会议室A', 4, 5, '会议'],
  ['ab😀', 4, 5, 'ab'],
])('cuts %j before %i to %i', (text, end, limit, kept) => expect(cutAt(text, end, limit)).toBe(kept))

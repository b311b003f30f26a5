/*
 * Feeds conditions in several notations to `holds` with one fixed record, and checks both the
 * answer and whether a warning was logged.
 */
import { expect, test, vi } from 'vitest'
import { holds } from './showRule'

test.each([
  ['unit.type == "13"', true],
  ['not unit.type == 13 or unit.size >= 2.5', true],
  ['not (unit.type == "13") and unit.size > 1', false],
  ['contains(unit.modes, "2") and not contains(unit.modes, 9)', true],
  ['unit.missing.deeper == "x"', false],
  ['unit.constructor', false],
  ['device.type === \'13\' && !device.modes.includes("9")', true],
  ["data?.size !== 3 || data['type'] !== '13'", false],
  ["['1', '13'].indexOf(x.type) > -1 ? x.size : false", true],
  ['x => x.modes.some((mode) => mode === "2")', true],
  ['function (x) { return !x.modes.length || x.size < 3; }', false],
  [
    `function isShown(record) { // only these
      var types = record.type || record
      if (types == null) { return false } else if (record.size > 5) return false
      return types === '13'
    }`,
    true,
  ],
  ['x => y.type', undefined],
  ['a.type == b.type', undefined],
  ['alert("x")', undefined],
  ['x => x.modes.push("3")', undefined],
  ['unit.type ==', undefined],
  ['(unit.type == "13"', undefined],
])('the condition %s is read, not run', (rule, result) => {
  const warned = vi.spyOn(console, 'warn').mockReturnValue()
  expect(holds(rule, { type: 13, size: 3, modes: ['1', '2'] })).toBe(!!result)
  // A refused rule gives `false` too, so only the count of warnings tells the two apart.
  expect(warned).toHaveBeenCalledTimes(result === undefined ? 1 : 0)
  warned.mockRestore()
})

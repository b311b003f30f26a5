/*
 * Checks that a card parameter is found by its key or by either title in its JSON, and that titles
 * which are only keys become words.
 */
import { expect, it } from 'vitest'
import { paramOf, titleOf } from './params'

const param = (pointKey: string, titles: object | string) => ({
  pointKey,
  desc: typeof titles === 'string' ? titles : JSON.stringify(titles),
  value: pointKey,
  name: '',
  displayValue: '',
})

it('finds a parameter by whichever of its names a machine gives', () => {
  const params = [
    param('a', 'not JSON'),
    param('b', { cn: '机组运行状态', en: 'x' }),
    param('c', { cn: '', en: 'control_mode' }),
    param('target_temp', {}),
  ]
  // The Chinese title need only contain the name, while the key and the English title must equal
  // it.
  expect(paramOf(params, 'running_status', '运行状态')?.value).toBe('b')
  expect(paramOf(params, 'unit_control_mode', 'control_mode')?.value).toBe('c')
  expect(paramOf(params, 'target_temp')?.value).toBe('target_temp')
  expect(paramOf(undefined, 'target_temp')).toBeUndefined()
})

it('writes keys as words and leaves titles alone', () => {
  // Only lower-case words joined by underscores are rewritten, so the capital in "Oil pressure"
  // protects it.
  expect(titleOf({ en: 'unit_load_limit' })).toBe('Unit load limit')
  expect(titleOf({ en: 'Oil pressure' })).toBe('Oil pressure')
})

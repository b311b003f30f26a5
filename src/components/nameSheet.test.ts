import { expect, it } from 'vitest'
import { withName } from './nameSheet'

it.each([
  ['G', ['A', 'B', 'C', 'D', 'E', 'F'], ['G', 'A', 'B', 'C', 'D', 'E']],
  ['C', ['A', 'B', 'C', 'D', 'E', 'F'], ['C', 'A', 'B', 'D', 'E']],
])('%s comes first and stands there once', (name, names, result) => expect(withName(name, names)).toEqual(result))

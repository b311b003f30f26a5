/*
 * Searches the source text of features, kinds and pages for each right's key in single quotes, so
 * a key in double quotes counts as unasked.
 */
import { expect, it } from 'vitest'
import { allRights } from './rights'

const pages = import.meta.glob<string>(['/src/{features,kinds,pages}/**/*.{ts,vue}', '!/src/**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

it('each right is asked for by some page', () => {
  const code = Object.values(pages).join()
  const unasked = allRights.filter((right) => !code.includes(`'${right}'`))
  expect(unasked, 'rights that no page asks for: hide what they allow by `session.can`').toEqual([])
})

/*
 * Checks that codes come out depth first, and that an entry with an empty code still passes on its
 * children's.
 */
import { expect, it } from 'vitest'
import { getPermissionList } from './permissions'

it('lists the codes of a tree from the top', () => {
  const tree = [
    {
      url: 'A',
      subList: [
        { url: 'B', subList: [{ url: 'C' }] },
        { url: '', subList: [{ url: 'D' }] },
      ],
    },
  ]
  expect(getPermissionList(tree)).toEqual(['A', 'B', 'C', 'D'])
  expect(getPermissionList(undefined)).toEqual([])
})

import type { Building, Unit } from '../../cloud/model/machines'
import type { Judge } from '../moments'

/** All names that machines have had: a page or a question may be older than the last one. */
export function namesOf({ units }: Building) {
  const names = new Map([...units.values()].map(({ nid, name }) => [nid, [name]]))
  return {
    of: (nid: string): readonly string[] => names.get(nid)!,
    called(name: string): Unit | undefined {
      const [nid = ''] = [...names].find(([, all]) => all.includes(name)) ?? []
      return units.get(nid)
    },
    judge: {
      meddled: (changes) =>
        changes.forEach(({ nid, name, value }) => name === 'name' && names.get(nid)!.push(String(value))),
    } satisfies Judge,
  }
}
export type Names = ReturnType<typeof namesOf>

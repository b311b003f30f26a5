import type { Ref } from 'vue'
import { useChange } from './change'
import { same } from '@/utils/same'
import type { Three } from './merge'

type Id = string | number

interface Kept {
  /** missing in a new record */
  id?: Id
  name: string
}

/** How one kind of record is read, compared and sent. `D` holds everything of it that can be changed. */
interface Keeping<D extends Kept, I = NonNullable<D['id']>> {
  /** the record as it is stored now */
  read(id: I): Promise<D | undefined>
  /** the stored records, to find a new one among them if no answer came */
  beside(draft: D): Promise<readonly { id: I; name: string }[]>
  /** no two of these records have the same name */
  unique?: boolean
  /** keeps what others have changed since `base` */
  merge(drafts: Three<D>): Promise<D>
  /** whether the stored record holds what was sent */
  agree(sent: D, stored: D): boolean
  /** Checks the draft and gives it as it is to be sent; undefined if it cannot be stored. */
  check(draft: D): Promise<D | undefined>
  send(draft: D): Promise<I | undefined>
}

/**
 * Stores a draft as a new record, or as changes to an old one. If no answer comes, it finds out whether the record was
 * stored; if so, the draft then changes that record. `Keeping` makes each of its calls `quietly`: failures are told
 * here.
 */
export function useSaving<D extends Kept>(
  draft: Ref<D>,
  { read, beside, unique, merge, agree, check, send }: Keeping<D>,
) {
  type I = NonNullable<D['id']>
  /** the draft as it was begun, or the record as it was last read */
  let base = draft.value
  let sent: D | undefined
  let before: ReadonlySet<I> = new Set()

  async function found() {
    if (!sent) return undefined
    const { name } = sent
    const id = (sent.id ?? (await beside(sent)).find((one) => one.name === name && !before.has(one.id))?.id) as
      | I
      | undefined
    const now = id === undefined ? undefined : await read(id)
    if (!now || !agree(sent, now)) return undefined
    base = now
    draft.value = { ...draft.value, id }
    return { data: id }
  }

  async function store() {
    sent = undefined
    const id = draft.value.id as I | undefined
    const now = id === undefined ? undefined : await read(id)
    if (now) {
      draft.value = await merge({ base, mine: draft.value, now })
      base = now
    }
    const ready = await check(draft.value)
    if (!ready) return undefined
    if (id === undefined && !unique) before = new Set((await beside(ready)).map((one) => one.id))
    sent = ready
    return { data: (await send(ready)) ?? id }
  }

  const { busy, run } = useChange((_: D) => store(), { found })
  return {
    busy,
    /** To be called when the draft has been filled anew, with a stored record or with nothing. */
    begin: () => void (base = draft.value),
    /** whether the draft has changes that are not stored */
    changed: () => !same(draft.value, base),
    /** gives the id, or undefined if it was not stored */
    async save(): Promise<I | undefined> {
      const ended = await run(draft.value)
      return ended.ending === 'done' ? ended.data : undefined
    },
  }
}

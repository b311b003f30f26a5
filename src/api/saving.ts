import type { Ref } from 'vue'
import { useChange } from './change'
import { same } from '@/utils/same'
import type { Three } from './merge'

type Id = string | number

interface Kept {
  /** a new one has none */
  id?: Id
  name: string
}

/** How one sort of record is kept. `D` holds all of it that can be changed. */
interface Keeping<D extends Kept, I = NonNullable<D['id']>> {
  /** the record as it is stored now */
  read(id: I): Promise<D | undefined>
  /** the records among which a new one will be found; by name alone where no two have the same */
  beside(draft: D): Promise<readonly { id: I; name: string }[]>
  unique?: boolean
  /** what others have changed since `base` stays changed */
  merge(drafts: Three<D>): Promise<D>
  /** whether a stored one says what was sent */
  agree(sent: D, stored: D): boolean
  /** Checks what is to be stored, and gives it as it will be sent; nothing if something is in the way. */
  check(draft: D): Promise<D | undefined>
  send(draft: D): Promise<I | undefined>
}

/**
 * Stores a draft: as a new record, or what was changed in an old one. Where the answer is lost it finds out whether the
 * record was stored; whatever is changed in the draft after that changes this record. Each question to the cloud is put
 * `quietly`: what is to be said is said here.
 */
export function useSaving<D extends Kept>(
  draft: Ref<D>,
  { read, beside, unique, merge, agree, check, send }: Keeping<D>,
) {
  type I = NonNullable<D['id']>
  /** as it was begun or read */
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
    /** The draft was begun anew, or with a stored record. */
    begin: () => void (base = draft.value),
    /** something was changed that is not stored */
    changed: () => !same(draft.value, base),
    /** gives the id, once it is stored */
    async save(): Promise<I | undefined> {
      const ended = await run(draft.value)
      return ended.ending === 'done' ? ended.data : undefined
    },
  }
}

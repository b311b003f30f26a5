import { ref, shallowRef, type Ref } from 'vue'
import { t, type TextKey } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { lastingToast, toast } from '@/shell/notices'
import { onUnsaved } from '@/shell/page'
import { same } from '@/utils/same'
import { listed } from '@/utils/words'
import { isGone, newcomers, Undecided, unlessRefused, useChange } from './change'
import { quietly } from './client'
import { arrived, merged, mergedChoice, type Part, type Three } from './merge'

/** What is stored: a record, a list of them, or a setting. Each call is made `quietly`: failures are told here. */
interface Keeping<D, I> {
  /** as it is stored now; nothing, or refused as not there, if somebody has deleted it */
  read(id: I): Promise<D | undefined>
  /** keeps what others have changed since `base` */
  merge(drafts: Three<D>): D | Promise<D>
  /** Checks the draft and gives it as it is to be sent; undefined if it cannot be stored. */
  check?(draft: D): Promise<D | undefined>
  send(draft: D): Promise<unknown>
  /** what is asked about before it is lost, unless that is any change of the draft */
  unsaved?: Parameters<typeof onUnsaved>[0]
}
/** the same for records with an id, of which others can be made */
interface KeepingRecord<D, I> extends Keeping<D, I> {
  /** the stored records, to find a new one among them if no answer came */
  beside(draft: D): Promise<readonly { id: I; name: string }[]>
  /** no two of these records have the same name */
  unique?: boolean
  /** whether the stored record holds what was sent, which was changed since `base` */
  agree(sent: D, stored: D, base: D): boolean
  /** gives the id of a new record */
  send(draft: D): Promise<unknown>
}
interface Recorded {
  /** missing in a new record */
  id?: string | number
  name: string
}
/** what has no id is simply stored */
type IdOf<D> = D extends Recorded ? NonNullable<D['id']> : true

interface Saving<D, I> {
  busy: Ref<boolean>
  /** what was saved last is a new record, also if it was begun as a change of one that is gone */
  made: Readonly<Ref<boolean>>
  /** To be called when the draft has been filled anew, with what is stored or with nothing. */
  begin(from?: D): void
  /** whether the draft has changes that are not stored */
  changed(): boolean
  /** gives the id of the record, or true; nothing if it was not stored */
  save(): Promise<I | undefined>
}

async function sureToKeep({ name }: Recorded) {
  const answer = await dialogs.confirm({
    title: t('common.prompt'),
    content: t('merge.deleted', { what: name }),
    cancelText: t('common.back'),
    confirmText: t('common.keep'),
  })
  if (answer !== 'confirm') throw new Undecided()
}

/**
 * Stores what was changed in a draft, and leaves alone what others have changed since it was begun. A record that they
 * have deleted can be stored as a new one. If no answer comes for a new record, this finds out whether it was stored;
 * if so, the draft then changes that record. The user is told what of others went in with their changes, and never leaves
 * the page with unsaved ones without being asked.
 */
export function useSaving<D extends Recorded>(draft: Ref<D>, keeping: KeepingRecord<D, IdOf<D>>): Saving<D, IdOf<D>>
export function useSaving<D>(draft: Ref<D>, keeping: Keeping<D, true>): Saving<D, true>
export function useSaving<D extends Recorded>(
  draft: Ref<D>,
  keeping: Keeping<D, IdOf<D>> | KeepingRecord<D, IdOf<D>>,
): Saving<D, IdOf<D>> {
  type I = IdOf<D>
  const { read, merge, check, send } = keeping
  const records = 'beside' in keeping ? keeping : undefined
  /** the draft as it was begun, or the record as it was last read */
  const base = shallowRef(draft.value)
  let sent: D | undefined
  const made = ref(false)
  /** what others have changed in the draft, until the user has been told */
  const theirs = new Set<string>()
  const others = records && newcomers(() => records.beside(draft.value))

  async function found({ unique, beside, agree }: KeepingRecord<D, I>) {
    if (!sent) return undefined
    const { name } = sent
    const stored = async () =>
      (unique ? await beside(sent!) : await others!.since()).find((one) => one.name === name)?.id
    const id = (sent.id ?? (await stored())) as I | undefined
    const now = id === undefined ? undefined : await read(id)
    if (!now || !agree(sent, now, base.value)) return undefined
    base.value = now
    draft.value = { ...draft.value, id }
    return { data: id }
  }

  /** takes over what others have changed; gives the id, or nothing if the record is to be a new one */
  async function renew(): Promise<I | undefined> {
    const id = draft.value.id as I
    if (records && id === undefined) return undefined
    const now = await read(id).catch((error) => {
      if (records && isGone(error)) return undefined
      unlessRefused(error)
      return base.value // a cloud that does not tell what is stored now must not stop the change
    })
    if (now) {
      draft.value = await merge({ base: base.value, mine: draft.value, now, tell: (one) => theirs.add(one) })
      base.value = now
    } else if (records) {
      await sureToKeep(base.value)
      draft.value = { ...draft.value, id: undefined }
      return undefined
    }
    return id
  }

  async function store() {
    sent = undefined
    const id = await renew()
    const ready = check ? await check(draft.value) : draft.value
    if (!ready) return undefined
    made.value = id === undefined
    if (id === undefined && !records?.unique) await others?.count()
    sent = ready
    const given = (await send(ready)) as I
    base.value = ready
    return { data: records ? (id ?? given) : (true as I) }
  }

  const { busy, run } = useChange((_: D) => store(), records ? { found: () => found(records) } : { again: true })
  const changed = () => !same(draft.value, base.value)
  onUnsaved(keeping.unsaved ?? changed)
  return {
    busy,
    made,
    begin(from = draft.value) {
      base.value = from
      theirs.clear()
    },
    changed,
    async save() {
      const ended = await run(draft.value)
      if (ended.ending !== 'done') return undefined
      if (theirs.size) lastingToast(t('merge.others', { changes: listed([...theirs]) }))
      theirs.clear()
      return ended.data
    },
  }
}

/** The same for a choice of which the ids are stored. `label` says what is chosen. */
export const useChoice = <T>(
  label: TextKey,
  draft: Ref<ReadonlySet<T>>,
  { read, send }: { read(): Promise<Iterable<T>>; send(chosen: readonly T[]): Promise<unknown> },
) =>
  useSaving(draft, {
    read: async () => new Set(await read()),
    merge: (drafts) => new Set(mergedChoice(drafts, label)),
    send: (chosen) => send([...chosen]),
  })

/** The same for a record of a list, which a sheet shows: that keeps what was typed until it is stored. */
export function useListed<D extends Recorded>(
  empty: D,
  {
    list,
    parts,
    send,
  }: {
    list(): Promise<readonly (D & { id: IdOf<D> })[]>
    parts: readonly Part<D>[]
    send(one: D): Promise<unknown>
  },
) {
  let begun = empty
  const draft = shallowRef(empty) as Ref<D>
  const saving = useSaving<D>(draft, {
    read: async (id) => (await quietly(list)).find((one) => one.id === id),
    beside: () => quietly(list),
    merge: (drafts) => merged(parts, drafts),
    agree: (mine, now, base) => arrived(parts, { base, mine, now }),
    async send(one) {
      await send(one)
      return true // nobody asks for the id of a new one
    },
    unsaved: () => false, // the sheet asks by itself
  })
  return {
    busy: saving.busy,
    made: saving.made,
    /** to be called when the sheet opens, with a stored record or for a new one */
    begin(one = empty) {
      begun = draft.value = one
      saving.begin()
    },
    /** gives whether it is stored now */
    async save(typed: D): Promise<boolean> {
      const { id } = draft.value
      if (id === begun.id) saving.begin(begun) // else it was stored meanwhile, without an answer
      draft.value = { ...typed, id }
      return !!(await saving.save())
    },
  }
}

/**
 * The same for a single value: where somebody else has changed it meanwhile, whoever comes later is asked. If what it
 * belongs to is gone, they are told.
 */
export function useValue<T, A extends unknown[] = []>(
  label: TextKey,
  {
    read,
    send,
    say = String,
  }: {
    read(...of: A): Promise<T | undefined>
    send(value: T, ...of: A): Promise<unknown>
    say?(value: T): string
  },
) {
  interface Valued {
    value: T
  }
  let about: A
  let gone = false
  const draft = shallowRef() as Ref<Valued>
  const saving = useSaving(draft, {
    async read() {
      const value = await quietly(() => read(...about)).catch((error) => {
        if (!isGone(error)) throw error
        return undefined
      })
      if (value !== undefined) return { value }
      gone = true
      toast(t('acting.gone'))
      throw new Undecided()
    },
    merge: (drafts) => merged([{ of: ['value'], label, say: ({ value }) => say(value) }], drafts),
    send: ({ value }) => quietly(() => send(value, ...about)),
    unsaved: () => false, // a sheet asks for it
  })
  return {
    busy: saving.busy,
    /** `of` says whose value it is. Gives whether it is stored now, or "gone" if there is nobody's value to store. */
    async save(mine: T, base: T, ...of: A): Promise<boolean | 'gone'> {
      about = of
      gone = false
      draft.value = { value: base }
      saving.begin()
      draft.value = { value: mine }
      return !!(await saving.save()) || (gone && 'gone')
    },
  }
}

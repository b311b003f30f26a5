import { reactive } from 'vue'
import type { ActionRecord } from '@/api/calls/control'
import { CallError, type CallOptions } from '@/api/client'
import { LOOKS, tellChange } from '@/api/fresh'
import { unitSettled } from '@/store/units'
import { toast } from '@/shell/notices'
import { t } from '@/locale'

export type Outcome = 'done' | 'failed' | 'offline' | 'partial' | 'lost'

/** The reason that the cloud gives for an offline unit, whatever the language. */
const OFFLINE = '设备离线'
const EVERY = 1000
/** after so many milliseconds without a result the record is no longer read; the task log tells the rest */
const LIMIT = 120_000
/** how long the record may be unreadable: in a plant room the phone can be offline for some seconds */
const SILENCE = 30_000

const texts = {
  done: 'page.device.instructed',
  failed: 'page.device.instructFail',
  offline: 'page.device.instructOffline',
  partial: 'page.device.instructPartial',
  lost: 'page.device.instructLost',
} as const

export const sayOutcome = (outcome: Outcome) => toast(t(texts[outcome]))

export function outcomeOf({ status, reason }: ActionRecord): Outcome | undefined {
  if (reason === OFFLINE) return 'offline'
  if (status === 'SUCCESS') return 'done'
  if (status === 'FAIL') return 'failed'
  if (status === 'PARTIAL_FAIL') return 'partial'
  return undefined // still on its way
}

/** Why a unit has not obeyed. Only the reason "offline" is translated. */
export const reasonText = (reason: string | undefined) =>
  reason === OFFLINE ? t('page.device.instructOffline') : reason || '-'

/** The units and tasks whose command has not ended yet. They are not sent another one. */
const underWay = reactive(new Set<string>())
export const isUnderWay = (key: string) => underWay.has(key)

export interface Command {
  /** the unit or task that is commanded; while one command runs, another for the same key is not sent */
  key: string
  /** called right before sending; false if the command must not be sent, and the user has been told why */
  check?(): Promise<boolean>
  /** sends and gives the id of the record to follow, or nothing when none was made */
  send(): Promise<string | undefined>
  read(recordId: string, options: CallOptions): Promise<ActionRecord | undefined>
  /** milliseconds to wait before each reading, where the cloud may still show the record of the previous command */
  pause?: number
  /** the unit has done it: called before others hear of it */
  done?(): void
  /** says the outcome in place of the toast */
  tell?(outcome: Outcome): void
}

/**
 * Sends a command once and follows its record to the end, also after the page is left. Then `unitSettled` makes whoever
 * shows the unit load it again. Returns nothing if there was no record to follow; the user has read why.
 */
export async function sendAndFollow({
  key,
  check,
  send,
  read,
  pause,
  done,
  tell,
}: Command): Promise<Outcome | undefined> {
  if (underWay.has(key)) return undefined
  underWay.add(key)
  let sent = false
  try {
    sent = !check || (await check())
    const recordId = sent ? await send() : undefined
    const outcome = recordId ? await follow(recordId, read, pause) : undefined
    if (outcome === 'done') done?.()
    unitSettled.emit({ nid: key }) // before the command counts as over, so that nobody acts on the old state
    if (outcome === 'lost') tellChange({ obeyed: true })
    if (outcome) (tell ?? sayOutcome)(outcome)
    return outcome
  } catch (error) {
    if (!(error instanceof CallError)) throw error
    const unheard = sent && !error.answer
    if (unheard) {
      toast(t('common.unheard'))
      await rest(LOOKS[0]) // whoever has a look now must not see the state before the command
    }
    unitSettled.emit({ nid: key }) // it is not as it was shown
    if (unheard) tellChange({ obeyed: true })
    return undefined
  } finally {
    underWay.delete(key)
  }
}

const rest = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

async function follow(recordId: string, read: Command['read'], pause?: number): Promise<Outcome> {
  const began = Date.now()
  let heard = began
  while (Date.now() - began < LIMIT) {
    if (pause) await rest(pause)
    try {
      const record = await read(recordId, { quiet: true, limit: SILENCE / 3 })
      const outcome = record && outcomeOf(record)
      if (outcome) return outcome
      heard = Date.now()
    } catch {
      if (Date.now() - heard > SILENCE) return 'lost'
    }
    if (!pause) await rest(EVERY)
  }
  return 'lost'
}

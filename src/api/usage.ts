import { nextTick, onMounted } from 'vue'
import { build, manifest } from '@/config/build'
import { onPageShow } from '@/shell/page'
import { device } from '@/shell/phone/device'
import { send } from '@/shell/phone/http'
import { whenQuiet } from '@/shell/quiet'
import { stored } from '@/shell/storage'
import { sessionToken, userRecord } from '@/store/keys'
import type { User } from './calls/account'

/** Usage events: what people open and tap, in small batches to a service of its own. */
export interface UsageEvent {
  event: string
  params: Readonly<Record<string, unknown>> | ''
  local_time_ms: number
}
interface UsageRecord {
  user: { user_unique_id?: string }
  header: Record<string, string | undefined>
  events: readonly UsageEvent[]
}

const GAP = 10_000
const BATCH = 20
const AGAIN = 1000
const TRIES = 5

/** "1" after the user of an Android phone has allowed it, "2" after a refusal */
export const mayCollect = stored<string>('phoneStateStatus')
const isAndroid = /android/i.test(navigator.userAgent)
const nameOf = (user?: User) => user && `${user.userId}_${user.realName || user.userName}`

const FAILED = 'sms_login_fail'
let user: UsageRecord['user'] = { user_unique_id: nameOf(userRecord.get()) }
// a new object: events that wait keep their user
const setUser = (user_unique_id?: string) => (user = { user_unique_id })
const header: UsageRecord['header'] = {
  app_name: manifest.name,
  app_package: 'quon-apps-fe-vom-app',
  app_version: manifest.versionName,
  app_platform: 'app',
  traffic_type: 'app',
}
const waiting: UsageRecord[] = []
let sentAt: number | undefined
let failures = 0

const phone = device().then(({ id, system, version, model }) => {
  Object.assign(header, { os_name: system, os_version: version, device_model: model })
  return { device_id: id }
})

async function deliver(records: readonly UsageRecord[]): Promise<void> {
  const here = await phone
  try {
    await send(`${build.STAT_URL}/v2/event/list`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', 'X-PLX-AppKey': build.STAT_KEY },
      body: JSON.stringify(records.map((record) => ({ ...record, user: { ...record.user, ...here } }))),
    })
  } catch {
    if (++failures < TRIES) setTimeout(() => void deliver(records), AGAIN)
  }
}

function queue(events: readonly UsageEvent[]) {
  // after a session has ended, events no longer belong to its user
  if (user.user_unique_id !== FAILED && !sessionToken.get()) setUser()
  // on Android only after the user has allowed it
  if (isAndroid && mayCollect.get() !== '1') return
  waiting.push({ user, header, events })
  if (sentAt !== undefined && Date.now() - sentAt < GAP) return
  sentAt = Date.now()
  whenQuiet(() => deliver(waiting.splice(0, BATCH)))
}

const event = (name: string, params: UsageEvent['params']): UsageEvent => ({
  event: name,
  params,
  local_time_ms: Date.now(),
})

export const usage = {
  record: (name: string, params: Readonly<Record<string, unknown>> = {}) => queue([event(name, params)]),
  /** a tap on a control that is counted */
  click: (pageId: string, key: string, name: string) => queue([event('bav2b_click', { pageId, key, name })]),
  signedIn(who: User) {
    setUser(nameOf(who))
    queue([event('login_success', '')])
  },
  signInFailed(account: string, code?: number | string, info?: string) {
    setUser(FAILED)
    queue([event('login_fail', { error_user: account, error_code: code, error_info: info })])
  },
}

/** Records an event each time that the page is shown. */
export const recordShows = (...event: Parameters<typeof usage.record>) => onPageShow(() => usage.record(...event))

/** Records each time that a page is shown, or only the first, with the ms since the page was made. */
export function countLooks(pageId: string, each = true) {
  const began = Date.now()
  async function count() {
    await nextTick()
    usage.record('page_load_end', { pageId, differ: Date.now() - began })
  }
  if (each) onPageShow(count)
  else onMounted(count)
}

import { build, manifest } from '@/config/build'
import { kinds } from '@/config/kinds'
import { cloudLang, t } from '@/locale'
import { appEvent } from '@/shell/events'
import { toastOnce, toast } from '@/shell/notices'
import { send } from '@/shell/phone/http'
import { toSignIn } from '@/shell/start'
import { currentProject, kindKey, modelKey, passRefusedKey, serviceCentre, sessionToken } from '@/store/keys'
import { anySignal } from '@/utils/signals'
import { phoneHours } from '@/utils/time'
import { fitted } from './answers'
import type { Answered, Asked, Calls, Envelope } from './calls'
import { endpoints, type EndpointName } from './endpoints'
import { homeSegments, type Endpoint, type Paged } from './endpoints/row'
import type { PagedCall } from './pages'

/** A call that did not succeed. The user has been told; a page only ends its waiting state. */
export class CallError extends Error {
  /** the cloud's answer, if there was one */
  readonly answer?: Envelope
  constructor(message: string, answer?: Envelope, cause?: unknown) {
    super(message, { cause })
    this.name = 'CallError'
    this.answer = answer
  }
  /** it is not there for this user, or no longer */
  get gone() {
    return HELD_BACK.includes(Number(this.answer?.errorCode))
  }
}

export interface CallOptions {
  /** hand a refused answer back instead of telling the user and failing */
  passRefused?: boolean
  /** the whole of a list is read: each page has as many rows as the cloud gives */
  whole?: boolean
  /** nobody waits for it: when it fails the user is not told */
  quiet?: boolean
  /** ms after which it is given up */
  limit?: number
  /** ends the call, for example when its page is left */
  signal?: AbortSignal
  headers?: Record<string, string>
}

let manner: CallOptions | undefined
/** The calls that `ask` makes before its first `await` have these options, too. */
function within<T>(options: CallOptions | undefined, ask: () => T): T {
  const around = manner
  manner = options
  try {
    return ask()
  } finally {
    manner = around
  }
}
/**
 * Does not tell the user when a call fails that `ask` makes before its first `await`. Later ones need their own. After
 * `limit` ms the call is given up.
 */
export const quietly = <T>(ask: () => T, limit?: number): T =>
  within({ ...manner, quiet: true, ...(limit && { limit }) }, ask)
/** Gives what makes later calls as quiet as those of this moment. */
export function keepManner(): <T>(ask: () => T) => T {
  const now = manner
  return (ask) => within(now, ask)
}

/** Emitted when a call gets no answer. */
export const unanswered = appEvent()

const TIME_OUT = 60_000
const SESSION_LOST = 1001
/** the user has no right to it; it is not there for this user */
const HELD_BACK = [403, 404]
/** Emitted for such an answer: the user's rights or projects may have changed. */
export const heldBack = appEvent()

/** The full address of a path at the service centre in use now. Centres can change while the app runs. */
export function address(path: string): string {
  const centre = build.LANG === 'cn' ? 'cn' : serviceCentre.get() || build.LANG
  return joined(build.ADDRESSES[centre] ?? build.ADDRESSES.en, path)
}

/** A path at a base address of the build's settings. */
export function joined(base: string, path: string): string {
  // ":+1/api/" is the next port of the host that served the app
  const next = /^:\+(\d+)(.*)$/.exec(base)
  const root = next
    ? `${location.protocol}//${location.hostname}:${Number(location.port) + Number(next[1])}${next[2]}`
    : new URL(base, location.origin).href
  return `${root.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}`
}

export function cloudHeaders(): Record<string, string> {
  return {
    language: cloudLang(),
    'Sso-Session': sessionToken.get() ?? '',
    'App-Version': manifest.versionName,
    tz: String(phoneHours()),
    'Project-Type': String(currentProject.get()?.projectType ?? ''),
  }
}

function queryText(query: object): string {
  const pairs = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  return new URLSearchParams(pairs.map(([key, value]) => [key, String(value)])).toString()
}

/** An answer for a call that would make no sense now. */
function answeredHere({ only }: Endpoint, ask: Record<string, unknown>): Envelope | undefined {
  const project = currentProject.get()
  switch (only) {
    case 'currentProject':
      return project && String(ask.projectId) === String(project.id) ? undefined : {}
    case 'currentProjectCode':
      return project && String(ask.projectCode) === String(project.code) ? undefined : {}
    case 'withHeatPumps':
      return kinds[kindKey.get() ?? 'zef'].heatPumps ? undefined : {}
    case 'withProjectId':
      return ask.projectId ? undefined : { success: true }
    case 'domestic':
      return build.LANG === 'cn' ? undefined : { data: { data: [] } }
  }
}

/** Nobody was there, or there was no time for it: asking again can help. */
const NOT_NOW = [404, 408, 425, 429]
/**
 * Reads the cloud's answer. A gateway may answer in its place: fails if the cloud is down, but what is turned away there
 * is refused like by the cloud itself.
 */
async function recordOf<T>(response: Response): Promise<Envelope<T>> {
  const { ok, status } = response
  const turnedAway = status >= 400 && status < 500 && !NOT_NOW.includes(status)
  const answer = (await response.json().catch((cause) => {
    if (!turnedAway) throw cause
  })) as Envelope<T> | null | undefined
  if (turnedAway && answer?.success === undefined) return { success: false, errorCode: status }
  if (!answer || typeof answer !== 'object') throw new TypeError('an answer without a record')
  if (!ok && answer.success === undefined) throw new TypeError(`status ${status}`)
  return answer
}

/** One request; every call of the app to its cloud passes here. */
export async function request<T>(
  endpoint: Endpoint & Partial<Paged>,
  ask: unknown,
  given: CallOptions = {},
): Promise<Envelope<T>> {
  const options = { ...given, ...manner }
  const record = {
    ...endpoint.fixed,
    ...(ask as Record<string, unknown> | undefined),
    ...(options.whole && endpoint.most && { pageSize: endpoint.most }),
  }
  const ready = answeredHere(endpoint, record)
  if (ready) return ready as Envelope<T>

  const path = endpoint.path.replace('{home}', homeSegments[modelKey.get() === 'nhmodel' ? 'nhmodel' : 'ywmodel'])
  const inQuery = endpoint.method === 'GET' || endpoint.asks === 'query'
  const query = inQuery ? queryText(record) : ''
  const body = inQuery ? undefined : JSON.stringify(Array.isArray(ask) ? ask : record)
  const url = endpoint.host === 'chat' ? joined(build.CHAT_URL, path) : address(path)
  // the chat service is a foreign address: it gets neither the session nor the project
  const own = endpoint.host ? {} : cloudHeaders()
  const token = own['Sso-Session']

  let answer: Envelope<T>
  // takes the listeners of this call off the page's signal: over days they would add up
  const over = new AbortController()
  try {
    const limit = AbortSignal.timeout(options.limit ?? TIME_OUT)
    const response = await send(query ? `${url}?${query}` : url, {
      method: endpoint.method,
      headers: { ...own, ...(body === undefined ? {} : { 'Content-Type': 'application/json' }), ...options.headers },
      body,
      cache: 'no-store', // nothing of it stays on the phone
      signal: options.signal ? anySignal(limit, options.signal, over.signal) : limit,
    })
    answer = await recordOf(response)
  } catch (cause) {
    if (!options.signal?.aborted) {
      unanswered.emit()
      if (!options.quiet) toastOnce(t('common.noAnswer'))
    }
    throw new CallError(`${path}: no answer`, undefined, cause)
  } finally {
    over.abort()
  }
  return judged(endpoint.changes || endpoint.tapped ? worded(answer) : answer, path, token, options)
}

/** Uploads files with form fields; the answer is judged like any other. */
export async function upload<T>(path: string, form: FormData): Promise<Envelope<T>> {
  const headers = cloudHeaders()
  let answer: Envelope<T>
  try {
    const response = await send(address(path), {
      method: 'POST',
      headers,
      body: form,
      signal: AbortSignal.timeout(TIME_OUT),
    })
    answer = await recordOf(response)
  } catch (cause) {
    toastOnce(t('common.noAnswer'))
    throw new CallError(`${path}: no answer`, undefined, cause)
  }
  return judged(worded(answer), path, headers['Sso-Session'], {})
}

/** Asks for an answer that comes piece by piece. A refusal comes whole and is judged like any other. */
export async function stream(path: string, ask: unknown, signal: AbortSignal): Promise<ReadableStream<BufferSource>> {
  const token = sessionToken.get() ?? ''
  const response = await send(address(path), {
    method: 'POST',
    headers: { 'sso-session': token, 'content-type': 'application/json' },
    body: JSON.stringify(ask),
    signal,
  })
  if (response.body && response.headers.get('content-type')?.startsWith('text/event-stream')) return response.body
  judged((await response.json()) as Envelope, path, token, {})
  throw new CallError(`${path}: no stream`)
}

/** Whoever does something hears of a refusal, also if the cloud has no words for it. */
const worded = <T>(answer: Envelope<T>): Envelope<T> =>
  answer.success === false ? { ...answer, errorMsg: answer.errorMsg || t('common.refused') } : answer

function judged<T>(answer: Envelope<T>, path: string, token: string | undefined, options: CallOptions): Envelope<T> {
  if (answer.errorCode === SESSION_LOST) {
    // a late refusal of an older session must not end the new one
    if (token !== undefined && token === (sessionToken.get() ?? '')) {
      // agreements can be read before signing in
      const anywhere = path.includes('/apps-cloud-manager/v1/zef-app/service-agreement')
      const lost = token !== ''
      sessionToken.remove()
      // if nobody was signed in, this is told only to somebody who waits for the call
      if (answer.errorMsg && (lost || !(options.quiet || anywhere))) toast(answer.errorMsg)
      if (!anywhere) toSignIn()
    }
    throw new CallError(`${path}: the session is over`, answer)
  }
  if (HELD_BACK.includes(Number(answer.errorCode))) heldBack.emit()
  if (answer.success === false && !options.passRefused && passRefusedKey.get() !== '1') {
    if (answer.errorMsg && !options.quiet) toast(answer.errorMsg)
    throw new CallError(`${path}: ${answer.errorMsg || 'refused'}`, answer)
  }
  return answer
}

type Api = {
  [N in EndpointName]: (typeof endpoints)[N] extends Paged
    ? PagedCall<NonNullable<Asked<N>>, Answered<N> extends (infer R)[] ? R : never>
    : N extends keyof Calls
      ? (
          ...args: Parameters<Calls[N]> extends []
            ? [ask?: undefined, options?: CallOptions]
            : [ask: Asked<N>, options?: CallOptions]
        ) => Promise<Envelope<Answered<N>>>
      : (ask?: unknown, options?: CallOptions) => Promise<Envelope>
}

/** One function for each endpoint of the cloud: `api.getUserInfo()`. */
export const api = Object.fromEntries(
  Object.entries(endpoints).map(([name, endpoint]) => [
    name,
    async (ask?: unknown, options?: CallOptions) => fitted(name, await request(endpoint, ask, options)),
  ]),
) as unknown as Api

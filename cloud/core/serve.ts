import type { Answered, Asked, Envelope } from '../../src/api/calls'
import { endpoints, type EndpointName } from '../../src/api/endpoints'
import { homeSegments, type Endpoint, type Paged } from '../../src/api/endpoints/row'
import type { Person, Session } from '../people'

/** Who calls, and from where. Person and tenant come from the session, never from what was sent. */
export interface Call {
  readonly centre: string
  readonly language: 'en' | 'cn'
  readonly session: Session
  readonly person: Person
  /** the type of the project that is open in the app */
  readonly projectType?: string
  /** under which address the cloud was reached: "http://host:port" */
  readonly origin?: string
  /** hours from UTC on the caller's phone */
  readonly tz?: number
  /** called by the address of the energy home, where energy of the grid and of the sun are separate */
  readonly energyHome?: boolean
}

/** A refusal that is told to the user. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 400,
  ) {
    super(message)
  }
}
export function refuse(message: string, code?: number): never {
  throw new Refusal(message, code)
}

/** Whether `act` ends without a refusal. */
export function allowed(act: () => unknown): boolean {
  try {
    act()
    return true
  } catch (error) {
    if (error instanceof Refusal) return false
    throw error
  }
}

/** What the cloud tells somebody, in their language. */
export const say = ({ language }: Pick<Call, 'language'>, en: string, cn: string) => (language === 'cn' ? cn : en)

/** A list that the caller sends. An empty or missing one is refused. */
export const listIn = <T>(call: Call, list: readonly T[] | null | undefined): readonly T[] =>
  Array.isArray(list) && list.length ? list : refuse(say(call, 'Nothing is chosen', '没有选中任何内容'))

/** A part of a list, with the numbers that tell how much there is. */
export class Page<T> {
  constructor(
    readonly rows: T[],
    readonly total: number,
    readonly index: number,
    readonly size: number,
  ) {}
}

export function paged<R, T = R>(
  rows: readonly R[],
  ask: unknown,
  show: (row: R) => T = (row) => row as unknown as T,
): T[] {
  const { pageIndex, pageSize } = (ask ?? {}) as { pageIndex?: unknown; pageSize?: unknown }
  const index = Math.min(1e9, Math.max(1, Math.floor(Number(pageIndex) || 1)))
  const size = Math.min(10_000, Math.max(1, Math.floor(Number(pageSize) || 10)))
  const part = rows.slice((index - 1) * size, index * size).map(show)
  return new Page(part, rows.length, index, size) as unknown as T[]
}

type Handlers = {
  [N in EndpointName]?: (
    ask: Asked<N> extends never | undefined ? unknown : Asked<N>,
    call: Call,
  ) => Answered<N> | Promise<Answered<N>>
}
type AnyHandler = (ask: unknown, call: Call) => unknown

interface Route {
  names: EndpointName[]
  handler?: AnyHandler
  /** can be called without a session */
  open?: boolean
}

/** The routes come from the app's own catalogue, so no path is written twice. */
const routes = new Map<string, Route>()
const routeOf = new Map<EndpointName, Route>()
for (const [name, { method, path }] of Object.entries(endpoints) as [EndpointName, { method: string; path: string }][])
  for (const segment of path.includes('{home}') ? Object.values(homeSegments) : ['']) {
    const key = `${method} ${path.replace('{home}', segment)}`
    const route = routeOf.get(name) ?? routes.get(key) ?? { names: [] }
    if (!route.names.includes(name)) route.names.push(name)
    routes.set(key, route)
    routeOf.set(name, route)
  }

function put(handlers: Handlers, open: boolean) {
  for (const [name, handler] of Object.entries(handlers)) {
    const route = routeOf.get(name as EndpointName)!
    if (route.handler) throw new Error(`${route.names.join(' and ')} are one endpoint: one of them answers`)
    Object.assign(route, { handler: handler as AnyHandler, open })
  }
}
/** Answers for signed-in people. */
export const serve = (handlers: Handlers) => put(handlers, false)
/** Answers for everybody. */
export const serveOpen = (handlers: Handlers) => put(handlers, true)

/** Lets each endpoint named on the left answer with the handler of the one on the right. */
export function serveAlike(names: Partial<Record<EndpointName, EndpointName>>) {
  for (const [name, as] of Object.entries(names))
    put({ [name]: ((ask, call) => routeOf.get(as)!.handler!(ask, call)) satisfies AnyHandler }, false)
}

/** Endpoints of the catalogue that nothing answers yet. */
export const unserved = () => [...routeOf].filter(([, route]) => !route.handler).map(([name]) => name)

/** What tests and demonstrations do to an endpoint: make it slow, refuse, break off. */
export interface Trouble {
  delay?: number
  refuse?: string
  cut?: boolean
  /** carry out the request, then lose its answer */
  lose?: boolean
  /** how many requests it hits; all, if not given */
  times?: number
}
export const troubles = new Map<string, Trouble>()

/** Tests look at what is asked, and tell answers in other forms. */
export const manners: {
  /** what is wrong with a question */
  asked?(names: readonly EndpointName[], ask: unknown): string | undefined
  /** the same question as the local cloud would be asked it */
  meant?(ask: unknown): unknown
  told?(names: readonly EndpointName[], answer: Envelope): Envelope
} = {}

/** What was asked, with the ids that this cloud knows. */
export const asMeant = (ask: unknown) => manners.meant?.(ask) ?? ask
/** An answer in the form that tests have chosen. */
export const asTold = (names: readonly EndpointName[], answer: Envelope) => manners.told?.(names, answer) ?? answer

export const findRoute = (method: string, path: string) => routes.get(`${method} ${path}`)

/** How many rows of a list can be asked for at once. Another cloud may give fewer, or none. */
const rowsOf = ({ names }: Route) =>
  Math.max(
    ...names.map((name) => {
      const { fixed, most = Number(fixed?.pageSize) || Infinity } = endpoints[name] as Endpoint & Partial<Paged>
      return most
    }),
  )

/** False for what no page sends: null inside a list, or a field named like a method of every object (`toString`). */
const isSound = (value: unknown): boolean =>
  typeof value !== 'object' ||
  value === null ||
  Object.entries(value).every(
    ([name, part]) => !(name in Object.prototype) && !(part === null && Array.isArray(value)) && isSound(part),
  )

export async function answer(
  route: Route,
  ask: unknown,
  call: Partial<Call> & { centre: string; language: 'en' | 'cn' },
): Promise<Envelope | 'cut'> {
  const name = route.names[0]!
  const trouble = route.names.map((one) => troubles.get(one)).find(Boolean)
  if (trouble) {
    if (trouble.times !== undefined && --trouble.times <= 0) for (const one of route.names) troubles.delete(one)
    if (trouble.delay) await new Promise((resolve) => setTimeout(resolve, trouble.delay))
    if (trouble.cut) return 'cut'
    if (trouble.refuse !== undefined) return { success: false, errorCode: 400, errorMsg: trouble.refuse }
  }
  if (!route.open && !call.person)
    return {
      success: false,
      errorCode: 1001,
      errorMsg: say(call, 'Your session is over. Please sign in again.', '登录已失效，请重新登录'),
    }
  if (!route.handler)
    return {
      success: false,
      errorCode: 501,
      errorMsg: say(call, `The local cloud does not serve ${name} yet.`, `本地云暂未提供 ${name}`),
    }
  const unclear = say(call, 'This request could not be understood.', '无法处理该请求')
  if (!isSound(ask)) return { success: false, errorCode: 400, errorMsg: unclear }
  const tooMany = Number((ask as { pageSize?: unknown } | undefined)?.pageSize) > rowsOf(route)
  const wrong = tooMany ? `${name}: pageSize must be at most ${rowsOf(route)}` : manners.asked?.(route.names, ask)
  if (wrong) return { success: false, errorCode: 400, errorMsg: wrong }
  try {
    const data = await route.handler(asMeant(ask) ?? {}, call as Call)
    if (trouble?.lose) return 'cut'
    if (!(data instanceof Page)) return asTold(route.names, { success: true, data: data ?? null })
    const { rows, total, index, size } = data
    return asTold(route.names, {
      success: true,
      data: rows,
      totalCount: total,
      totalPages: Math.ceil(total / size),
      pageIndex: index,
      pageSize: size,
    })
  } catch (error) {
    if (error instanceof Refusal)
      return { success: false, errorCode: error.code, errorMsg: error.message.slice(0, 200) }
    console.error(`${name}:`, error)
    return { success: false, errorCode: 500, errorMsg: unclear }
  }
}

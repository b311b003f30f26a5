import type { EndpointName } from '../endpoints'
import type { AccountCalls } from './account'
import type { ControlCalls } from './control'
import type { DeviceCalls } from './devices'
import type { TemplateCalls } from './groups'
import type { HomeCalls } from './home'
import type { LiftCalls } from './lift'
import type { MemberCalls } from './members'
import type { SessionCalls } from './session'
import type { TaskCalls } from './tasks'
import type { UserCalls } from './user'

/**
 * What each endpoint is asked and what its answer's `data` holds, as far as pages use it: one interface a file,
 * one method an endpoint. The client and the local cloud are both checked against it.
 */
export interface Calls
  extends
    AccountCalls,
    ControlCalls,
    DeviceCalls,
    HomeCalls,
    LiftCalls,
    MemberCalls,
    SessionCalls,
    TaskCalls,
    TemplateCalls,
    UserCalls {}

export type Asked<N extends EndpointName> = N extends keyof Calls ? Parameters<Calls[N]>[0] : unknown
export type Answered<N extends EndpointName> = N extends keyof Calls ? ReturnType<Calls[N]> : unknown

export type { Envelope, Paging } from './envelope'

import type { EndpointName } from '../endpoints'
import type { AccountCalls } from './account'
import type { ChillerCalls } from './chiller'
import type { ControlCalls } from './control'
import type { DeviceCalls } from './devices'
import type { EnergyCalls } from './energy'
import type { FanCoilCalls } from './fanCoil'
import type { FaultCalls } from './faults'
import type { TemplateCalls } from './groups'
import type { HeatPumpCalls } from './heatPump'
import type { HomeCalls } from './home'
import type { LiftCalls } from './lift'
import type { MemberCalls } from './members'
import type { PowerPlantCalls } from './powerPlant'
import type { ScheduleCalls } from './schedules'
import type { SessionCalls } from './session'
import type { ShortcutCalls } from './shortcuts'
import type { TaskCalls } from './tasks'
import type { UserCalls } from './user'

/**
 * What each endpoint is asked and what its answer's `data` holds, as far as pages use it: one interface a file,
 * one method an endpoint. The client and the local cloud are both checked against it.
 */
export interface Calls
  extends
    AccountCalls,
    ChillerCalls,
    ControlCalls,
    DeviceCalls,
    EnergyCalls,
    FanCoilCalls,
    FaultCalls,
    HeatPumpCalls,
    HomeCalls,
    LiftCalls,
    MemberCalls,
    PowerPlantCalls,
    ScheduleCalls,
    SessionCalls,
    ShortcutCalls,
    TaskCalls,
    TemplateCalls,
    UserCalls {}

export type Asked<N extends EndpointName> = N extends keyof Calls ? Parameters<Calls[N]>[0] : unknown
export type Answered<N extends EndpointName> = N extends keyof Calls ? ReturnType<Calls[N]> : unknown

export type { Envelope, Paging } from './envelope'

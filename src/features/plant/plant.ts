import type { CardParam, ChillerCard, KindFilter } from '@/api/calls/chiller'
import type { Envelope } from '@/api/calls'
import type { Route } from '@/config/pages'

/** One value of a machine in words, as its card and the head of its page show it. */
export interface Figure {
  caption: string
  value: string
  glyph?: string
  look?: 'bad' | 'runs' | 'rests'
  isState?: boolean
}

/** A state of machines: each has a shape and a colour. */
export interface MachineState {
  code: string
  colour: string
  glyph: string
  /** its count is red */
  bad?: boolean
}

/** What differs between the kinds whose machines stand in a plant room and are watched one by one. */
export interface Plant {
  kind: 'water' | 'air-compressor'
  /** selects the kind in calls that both kinds share */
  filter: KindFilter
  /** the item of the tab bar that counts active faults */
  badge: number
  pages: {
    home: Route
    faults: Route
    machine: Route
    control?: Route
    fault: Route
    warning: Route
    diagnosis: Route
    reports: Route
    report: Route
    params: Route
    sort: Route
  }
  /** the machines of a project, those that work together in one group */
  machines(projectId: string): Promise<Envelope<ChillerCard[][]>>
  /** the state that stands before a machine's name, from the code of its card */
  stateOf?(status: string): MachineState | undefined
  figures(params: readonly CardParam[]): Figure[]
  /** the colours of curves, by the order in which they were chosen */
  curves: readonly string[]
  /** the cloud's diagnosis is shown to this user */
  diagnoses(): boolean
  /** warnings are shown with the diagnosis of a machine, and in a tab of the project's faults */
  warns: boolean
  warningTab: boolean
  /** faults come with advice and tell whether they were reported */
  advises: boolean
  /** the advice on a fault can be rated */
  rates?: boolean
  /** faults are counted in a ring, not in a bar */
  ring?: boolean
  /** machines can be reported for repair from here */
  repairs: boolean
  /** a cleared fault can still be reported */
  repairsCleared?: boolean
}

/** The tabs on the page of a machine. */
export type MachineTab = 'realtimeData' | 'faultAlarm' | 'faultDiagnosis' | 'historyData' | 'deviceInfo'

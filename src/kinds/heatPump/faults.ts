/*
 * Turns fault records of heat pumps into two shapes: a short entry for lists and a full account of
 * one fault. Both take their colour from `lookOf`, so a fault looks alike in either. Status 0
 * means that it is over, which removes the colour and, in the list entry, the word on whether it
 * was reported.
 */
import type { HeatPumpFault, HeatPumpFaultDetail } from '@/api/calls/faults'
import { dict } from '@/api/dictionaries'
import { isDomestic } from '@/config/build'
import { orderFacts, type Told } from '@/features/faults/facts'
import type { ShownFault } from '@/features/faults/shown'
import { t, type TextKey } from '@/locale'
import { toTheMinute, zoned } from '@/utils/time'

/** The levels of faults; the first one stands for all levels. */
export const levels: readonly {
  code: string
  label: TextKey
  /**
   * Left out for the empty code: none of the three totals covers all levels.
   */
  count?: 'seriousTotal' | 'generalTotal' | 'slightTotal'
}[] = [
  { code: '', label: 'page.device.all' },
  { code: '1', label: 'pages.water.detail.serious', count: 'seriousTotal' },
  { code: '2', label: 'pages.water.detail.generally', count: 'generalTotal' },
  { code: '3', label: 'pages.water.detail.slight', count: 'slightTotal' },
]

/** lists of what is wrong now may leave the state out */
const isOver = ({ status }: Pick<HeatPumpFault, 'status'>) => status === 0
/** a fault that is over has no colour */
const lookOf = (fault: Pick<HeatPumpFault, 'status' | 'faultLevel'>): ShownFault['look'] =>
  (!isOver(fault) && ({ 1: 'fault', 2: 'warn' } as const)[fault.faultLevel]) || ''

/**
 * `reported` has three answers: undefined once the fault is over, otherwise true or false, with a
 * missing `isMaintain` taken as false. A record of level 1 without a status thus shows as `fault`
 * and unreported.
 */
export const showHeatPumpFault = (fault: HeatPumpFault): ShownFault => ({
  level: dict('faultLevel').text(fault.faultLevel),
  look: lookOf(fault),
  device: fault.deviceName,
  code: fault.errorCode,
  name: fault.faultName,
  note: toTheMinute(fault.faultReportTime),
  reported: isOver(fault) ? undefined : !!fault.isMaintain,
})

const STATES: Readonly<Record<number, TextKey>> = {
  0: 'pages.water.detail.hasHandle',
  1: 'pages.water.detail.isFault',
}

/**
 * With status 1 and no `isMaintain`, the state is `bad` and `repairs` carries the record itself.
 * Once `isMaintain` is set, the facts of the order join the first card and `repairs` is undefined.
 */
export function tellHeatPumpFault(fault: HeatPumpFaultDetail): Told {
  // Undefined for a status other than 0 or 1, hence the check before `t(state)`.
  const state = STATES[fault.status]
  return {
    title: 'page.fault.detail.title',
    broken: {
      look: lookOf(fault),
      level: dict('faultLevel').text(fault.faultLevel),
      code: fault.errorCode,
      name: fault.faultName,
    },
    cards: [
      {
        title: 'page.fault.detail.state',
        facts: [
          { label: 'page.fault.detail.deviceName', value: fault.deviceName },
          {
            label: 'pages.water.detail.alarmTime',
            value: zoned(fault.faultReportTime || fault.timeStamp),
          },
          { label: 'pages.water.detail.keepTime', value: fault.duration },
          { label: 'pages.water.detail.faultStatus', value: state && t(state), look: fault.status ? 'bad' : 'ok' },
          {
            label: 'pages.water.detail.hasReportRepair',
            value: t(fault.isMaintain ? 'page.fault.isRepair' : 'page.fault.noRepair'),
            look: fault.isMaintain ? 'ok' : isDomestic && fault.status ? 'bad' : undefined,
          },
          ...(fault.isMaintain ? orderFacts(fault) : []),
        ],
      },
      {
        title: 'pages.water.faultDetail.checkSuggestion',
        facts: [
          { label: 'page.heatpump.fault.detail.faultReason', value: fault.faultReason, long: true },
          { label: 'page.heatpump.fault.detail.faultSolution', value: fault.faultSolution, long: true },
        ],
      },
    ],
    repairs: fault.status && !fault.isMaintain ? fault : undefined,
  }
}

/*
 * Describes the messages that can be switched on and off and lists them for each kind of
 * equipment. A kind that is not in `messages` gives undefined, so readers need a fallback. Both
 * kinds listed share the one `faults` object.
 */
import type { MessageSwitches, MessageType } from '@/api/calls/user'
import { isDomestic } from '@/config/build'
import type { KindId } from '@/config/kinds'
import type { TextKey } from '@/locale'

export interface Message {
  /**
   * `type` and `state` must name the same message: one is its name as a type, the other the field
   * of its switch.
   */
  type: MessageType
  state: keyof MessageSwitches
  title: TextKey
  text: TextKey
}

const faults: Message = {
  type: 'CHILLER_FAULT_NOTIFY',
  state: 'isOpenFaultAlarmSwitch',
  title: 'pages.water.detail.faultAlarm',
  text: 'page.faultNotification.desc',
}
const reports: Message = {
  type: 'CHILLER_HEALTH_REPORT_NOTIFY',
  state: 'isOpenHealthReportSwitch',
  title: 'page.healthReport.title',
  text: 'page.healthReoprt.desc',
}
/**
 * This one and `warnings` are listed in domestic builds only, after the other two.
 */
const traffic: Message = {
  type: 'CHILLER_SIM_TRAFFIC_NOTIFY',
  state: 'isOpenTrafficWarnSwitch',
  title: 'page.flow.title',
  text: 'page.flowManage.desc',
}
const warnings: Message = {
  type: 'CHILLER_WARNING_INFO_NOTIFY',
  state: 'isOpenWarningInfoSwitch',
  title: 'page.water.warning.detail.info',
  text: 'page.water.warning.notificationDesc',
}

/** What the cloud can send to a phone, by the kind of equipment that it is about. */
export const messages: Partial<Record<KindId, readonly Message[]>> = {
  water: [faults, reports, ...(isDomestic ? [traffic, warnings] : [])],
  'air-compressor': [faults],
}

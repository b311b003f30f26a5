/*
 * Reads and sets a person's message switches for one project. Both calls go through `wishesOf`,
 * which keeps them in memory by person and site id and starts with faults and health reports on,
 * the other two off.
 */
import type { MessageSwitches, MessageType } from '../src/api/calls/user'
import { keptIn } from './core/keep'
import { refuse, say, serve, type Call } from './core/serve'
import type { Person } from './people'
import { siteByCode } from './projects'

const SWITCHES: Record<MessageType, keyof MessageSwitches> = {
  CHILLER_FAULT_NOTIFY: 'isOpenFaultAlarmSwitch',
  CHILLER_HEALTH_REPORT_NOTIFY: 'isOpenHealthReportSwitch',
  CHILLER_SIM_TRAFFIC_NOTIFY: 'isOpenTrafficWarnSwitch',
  CHILLER_WARNING_INFO_NOTIFY: 'isOpenWarningInfoSwitch',
}

/** Which messages of a project somebody wants on the phone. */
const wishes = new WeakMap<Person, Map<string, MessageSwitches>>()
function wishesOf(call: Call, projectCode: unknown): MessageSwitches {
  const { id } = siteByCode(call, projectCode)
  const mine = keptIn(wishes, call.person, () => new Map<string, MessageSwitches>())
  return keptIn(mine, id, () => ({
    isOpenFaultAlarmSwitch: true,
    isOpenHealthReportSwitch: true,
    isOpenTrafficWarnSwitch: false,
    isOpenWarningInfoSwitch: false,
  }))
}

serve({
  querySwitchStatus: ({ projectCode }, call) => wishesOf(call, projectCode),
  updateSwitchStatus({ projectCode, notifyType, notifyStatus }, call) {
    const mine = wishesOf(call, projectCode)
    // An own key is needed: a plain lookup also finds inherited names such as `toString`, and an
    // unknown type would set a switch called `undefined`.
    if (!Object.hasOwn(SWITCHES, notifyType) || typeof notifyStatus !== 'boolean')
      refuse(say(call, 'There is no such message', '通知类型无效'))
    // Changes the kept object in place, so nothing is stored back and the next query shows it.
    mine[SWITCHES[notifyType]] = notifyStatus
    return true
  },
})

import type { TaskRow } from '@/api/calls/tasks'
import { t, type TextKey } from '@/locale'

const KINDS: Readonly<Record<string, TextKey>> = {
  indoor: 'page.zir.fault.system1',
  commercialHeatPump: 'page.zir.schedule.heatingUnit',
  heatingUnit: 'page.zir.schedule.heatingUnit',
  heatingWaterUnit: 'page.zir.schedule.heatingUnit',
  integrated: 'page.zir.schedule.integrated',
}
/** the same on the page of one task, which tells both sorts of heat pumps apart */
const EXACTLY: Readonly<Record<string, TextKey>> = {
  ...KINDS,
  heatingUnit: 'page.zir.scheduleDetail.heatingUnit',
  heatingWaterUnit: 'page.zir.scheduleDetail.heatingWaterUnit',
}
const textIn =
  (texts: typeof KINDS) =>
  ({ deviceType = '' }: { deviceType?: string }) => {
    const text = texts[deviceType]
    return text && t(text)
  }
/** The kind of units that a task went to: a schedule for indoor units and heat pumps runs as one task for each. */
export const kindOf = textIn(KINDS)
export const exactKindOf = textIn(EXACTLY)

const HEAT_PUMPS = ['commercialHeatPump', 'heatingUnit', 'heatingWaterUnit', 'moduleUnit']
/** The page of a task. That of heat pumps can send a failed command again. */
export const pageOf = ({ deviceType = '' }: TaskRow) =>
  HEAT_PUMPS.includes(deviceType)
    ? ('pages/heatpump-reports/task-detail/index' as const)
    : ('pages/reports/task-detail/index' as const)

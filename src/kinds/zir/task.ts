import type { TaskRow } from '@/api/calls/tasks'
import { t, type TextKey } from '@/locale'

const KINDS: Readonly<Record<string, TextKey>> = {
  indoor: 'page.zir.fault.system1',
  commercialHeatPump: 'page.zir.schedule.heatingUnit',
  heatingUnit: 'page.zir.schedule.heatingUnit',
  heatingWaterUnit: 'page.zir.schedule.heatingUnit',
  integrated: 'page.zir.schedule.integrated',
}
/** The kind of units that a task went to: a schedule for indoor units and heat pumps runs as one task for each. */
export const kindOf = ({ deviceType = '' }: TaskRow) => {
  const kind = KINDS[deviceType]
  return kind && t(kind)
}

const HEAT_PUMPS = ['commercialHeatPump', 'heatingUnit', 'heatingWaterUnit', 'moduleUnit']
/** The page of a task. That of heat pumps can send a failed command again. */
export const pageOf = ({ deviceType = '' }: TaskRow) =>
  HEAT_PUMPS.includes(deviceType)
    ? ('pages/heatpump-reports/task-detail/index' as const)
    : ('pages/reports/task-detail/index' as const)

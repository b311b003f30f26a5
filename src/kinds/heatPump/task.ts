import type { HeatPumpTaskDetail } from '@/api/calls/heatPump'
import { itemsIn } from '@/features/control/items'
import type { Command } from '@/features/control/spec'
import { lineOf, wordOf, type CommandRows } from '@/features/tasks/commandRows'
import { t } from '@/locale'
import { momentOf } from '@/utils/time'
import { degrees } from '@/utils/figures'
import { rows } from './commands'
import { HOT_WATER } from './unit'

const HOUR = 60

/** How many minutes are left to try a failed task again, out of one hour. */
export function minutesLeft(
  { status, prjRunTime }: Pick<HeatPumpTaskDetail, 'status' | 'prjRunTime'>,
  now = Date.now(),
): number {
  const left = prjRunTime ? HOUR - Math.round((now - momentOf(prjRunTime)) / 60_000) : 0
  return (status === 2 || status === 4) && left > 0 && left <= HOUR ? left : 0
}

/** What only the page of a single heat pump commands: that several pumps make hot water together, and how hot. */
const together: Readonly<Record<string, Pick<Command, 'log'>>> = {
  isMultiPumpHotWaterStatus: {
    log: ({ value }) =>
      t(
        value === '1'
          ? 'pages.heatpump-reports.task-detail.index.开启多泵制热水使能'
          : 'pages.heatpump-reports.task-detail.index.关闭多泵制热水使能',
      ),
  },
  T5s: {
    log: ({ value }) => `${t('pages.heatpump-reports.task-detail.index.多泵制热水设定温度')} ${degrees(value)}`,
  },
}

/** What a task has commanded, in words. Beside "off" the other values have no effect and are left out. */
export function taskRows({ runContext, devicePropertyList, deviceType }: HeatPumpTaskDetail): CommandRows {
  const beside = Object.fromEntries(itemsIn(runContext).map(({ name, value }) => [name, String(value)]))
  // the mode of units that only make hot water goes without saying
  const known = { ...(deviceType === 'heatingWaterUnit' && { modeSetting: HOT_WATER }), ...beside }
  const isTold = (name: string) =>
    name === 'onOff' || name in together || (beside.onOff !== '0' && beside[name] !== '0')
  const basic = Object.entries({ ...rows, ...together }).flatMap(([name, { log }]) => {
    const value = beside[name]
    const word = wordOf(devicePropertyList?.find((one) => one.name === name))
    return value && isTold(name) ? lineOf(log({ value, word, title: '', unit: '', beside: known })) : []
  })
  return { basic, lock: [], eco: [] }
}

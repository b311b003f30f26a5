import type { HeatPumpTaskDetail } from '@/api/calls/heatPump'
import { itemsIn } from '@/features/control/items'
import type { CommandRow, CommandRows } from '@/features/tasks/commandRows'
import { dict } from '@/api/dictionaries'
import { t } from '@/locale'
import { offsetUTC } from '@/utils/time'
import { HOT_WATER, modeLook } from './unit'

const HOUR = 60

/** How many minutes are left to try a task again: the hour after it ran. The cloud tells its time as the project's clock. */
export function minutesLeft(
  { status, prjRunTime }: Pick<HeatPumpTaskDetail, 'status' | 'prjRunTime'>,
  project: Parameters<typeof offsetUTC>[0],
  now = Date.now(),
): number {
  const ran = new Date(prjRunTime.replace(' ', 'T')).getTime() + offsetUTC(project) * 3_600_000
  const left = HOUR - Math.round((now - ran) / 60_000)
  return (status === 2 || status === 4) && left > 0 && left <= HOUR ? left : 0
}

/** What the units were told, in words. One that switches off says nothing else of its water. */
export function taskRows({ runContext }: HeatPumpTaskDetail): CommandRows {
  const told = Object.fromEntries(itemsIn(runContext).map(({ name, value }) => [name, String(value)]))
  const basic: CommandRow[] = []
  const say = (name: string, text: (value: string) => string, glyph?: string) =>
    told[name] && basic.push({ text: text(told[name]), glyph })
  say('onOff', (value) => t(value === '1' ? 'page.task.detail.on' : 'page.task.detail.off'))
  if (told.onOff === '1') {
    const { modeSetting: mode } = told
    if (mode && mode !== '0') basic.push({ text: dict('heatpump-runMode').text(mode), glyph: modeLook(mode)?.glyph })
    const water = mode === HOT_WATER ? 'page.heatpump.waterTempSetting' : 'page.strategic.activity.supply'
    say('tempSetting', (value) => `${t(water)} ${value}℃`)
    say('waterLevelSetting', (value) => `${t('page.heatPump.schedule.setWater')} ${Number(value) * 25}%`)
    if (told.recycleWaterTempSetting !== '0')
      say('recycleWaterTempSetting', (value) => `${t('page.heatPump.runningLog.recycleWaterTempSetting')} ${value}℃`)
  }
  say('isMultiPumpHotWaterStatus', (value) =>
    t(
      value === '1'
        ? 'pages.heatpump-reports.task-detail.index.开启多泵制热水使能'
        : 'pages.heatpump-reports.task-detail.index.关闭多泵制热水使能',
    ),
  )
  say('T5s', (value) => `${t('pages.heatpump-reports.task-detail.index.多泵制热水设定温度')} ${value}℃`)
  return { basic, lock: [], eco: [] }
}

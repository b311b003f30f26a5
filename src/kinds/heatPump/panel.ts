import type { HeatPumpUnit } from '@/api/calls/heatPump'
import type { Route } from '@/config/pages'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { open } from '@/shell/stack'
import { stored } from '@/shell/storage'

/** Says that a command is on its way, and leads to what becomes of it. */
export async function tellSent(what: string, tid: string | undefined) {
  const answer = await dialogs.confirm({
    title: t('page.device.detail.isSend'),
    content: what,
    cancelText: t('page.device.detail.close'),
    confirmText: t('page.home.lookDetail'),
  })
  if (answer === 'confirm') open('pages/heatpump-reports/task-detail/index', { tid, type: 0 })
}

/** The user knows that heat pumps take their time. */
export const knowsToWait = stored<'1'>('show_control_tip_heatpump')

/** The control panel for units of this type. Without the id of one unit it commands those that were chosen. */
export const panelOf = ({ masterType }: HeatPumpUnit): Route =>
  masterType === 'heatingWaterUnit'
    ? 'pages/heatpump-remote-control/control/hotWater'
    : 'pages/heatpump-remote-control/control/index'

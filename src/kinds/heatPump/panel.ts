import type { HeatPumpUnit } from '@/api/calls/heatPump'
import type { Route } from '@/config/pages'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { open } from '@/shell/stack'
import { stored } from '@/shell/storage'

/** Says that a command was sent, and offers to open its record in the log. */
export async function tellSent(what: string, tid: string | undefined) {
  const answer = await dialogs.confirm({
    title: t('page.device.detail.isSend'),
    content: what,
    cancelText: t('page.device.detail.close'),
    confirmText: t('page.home.lookDetail'),
    light: true,
  })
  if (answer === 'confirm') open('pages/heatpump-reports/task-detail/index', { tid, type: 0 })
}

/** set when the user no longer wants to be told that heat pumps react slowly */
export const knowsToWait = stored<'1'>('show_control_tip_heatpump')

/** The page that commands units of this type: the one with the `nid` in its query or, without it, `chosenUnits`. */
export const panelOf = ({ masterType }: HeatPumpUnit): Route =>
  masterType === 'heatingWaterUnit'
    ? 'pages/heatpump-remote-control/control/hotWater'
    : 'pages/heatpump-remote-control/control/index'

/*
 * Turns the record of one fault or warning into plain data that a page can lay out without knowing
 * the record. Both kinds share the card about the device; a warning returns early with its own
 * first card, while a fault goes on to its repair state and, once reported, the rows of the order.
 * Nothing is loaded or stored here.
 */
import type { FaultDetail } from '@/api/calls/faults'
import { isDomestic } from '@/config/build'
import type { FaultyUnit } from '@/features/repair/order'
import { t, type TextKey } from '@/locale'
import type { ShownFault } from './shown'
import { zoned } from '@/utils/time'

/** What a page tells about one fault: cards of labels and values. */
export interface Fact {
  /**
   * Labels stay keys, while values are translated when the facts are built; after a change of
   * language the facts have to be built again.
   */
  label: TextKey
  value?: string | number
  /**
   * `bad` marks a fault that nobody has reported, in the domestic build only; `warn` marks the
   * running time left on backup.
   */
  look?: 'bad' | 'ok' | 'warn'
  /** a tap copies it */
  copies?: boolean
  /** a long text, shown below its label */
  long?: boolean
  /** opens another page */
  open?: () => void
}
export interface Told {
  title: TextKey
  /** what has failed: the first card begins with it */
  broken?: Pick<ShownFault, 'look' | 'level' | 'code' | 'name'>
  /**
   * Shown in this order, the device last.
   */
  cards: readonly { title: TextKey; facts: readonly Fact[] }[]
  /** what can be reported for repair now */
  repairs?: FaultyUnit
}

/** The rows about an order for repair. */
export const orderFacts = (fault: Pick<FaultDetail, 'orderSource' | 'serviceOrderNo' | 'serviceStatus'>): Fact[] => [
  {
    label: 'page.fault.detail.repairType',
    value: t(fault.orderSource === 'afterSale' ? 'page.fault.detail.repairType1' : 'page.fault.detail.repairType2'),
  },
  { label: 'page.fault.detail.serviceOrderNumber', value: fault.serviceOrderNo, copies: true },
  { label: 'page.fault.detail.serviceProgress', value: fault.serviceStatus },
]

/** A fault or a warning of an air conditioner; `control` leads to the machine of a warning, if it can be controlled. */
export function tellFault(fault: FaultDetail, control?: () => void): Told {
  const { deviceName, errorCode, errorName, maintenanceStatus } = fault
  const warns = fault.eventType === 'warning'
  // The flag goes before the serial number: a master says so in words, with nothing to copy.
  // Another unit shows the number of its master, and without one the empty list adds no row.
  const host: Fact[] = fault.isMasterOutdoor
    ? [{ label: 'pages.fault.fault-detail.index.主机条码', value: t('pages.fault.fault-detail.index.当前设备为主机') }]
    : fault.outdoorDevSn
      ? [{ label: 'pages.fault.fault-detail.index.主机条码', value: fault.outdoorDevSn, copies: true }]
      : []
  const device: Told['cards'][number] = {
    title: 'pages.water.detail.deviceInfo',
    facts: [
      { label: 'page.fault.detail.deviceName', value: deviceName },
      { label: 'page.task.detail.areaName', value: fault.areaName },
      { label: 'page.fault.detail.deviceClass', value: fault.sysTypeName },
      { label: 'pages.fault.fault-detail.index.设备类别', value: fault.deviceType },
      { label: 'page.fault.detail.deviceModel', value: fault.sn8Type },
      { label: 'pages.fault.fault-detail.index.设备条码', value: fault.sn, copies: true },
      ...host,
    ],
  }
  // Leaves before the repair state is read, so a warning carries neither order rows nor `repairs`.
  // Without `control` the device name opens nothing.
  if (warns)
    return {
      title: 'page.zef.warning.detail.title',
      broken: { look: 'warn', level: t('common.prompt'), code: errorCode, name: errorName },
      cards: [
        {
          title: 'page.zef.warning.detail.warning',
          facts: [
            {
              label: 'page.fault.detail.deviceName',
              value: deviceName,
              open: control,
            },
            { label: 'page.zef.warning.detail.startTime', value: zoned(fault.prjStartTime) || '—' },
          ],
        },
        device,
      ],
    }
  // Only 1 counts as reported, and only 0 offers a repair below. An undefined status becomes NaN
  // and matches neither: the fault reads as not reported, yet `repairs` stays undefined. `Number`
  // accepts "1" as well as 1.
  const reported = Number(maintenanceStatus) === 1
  // A missing backup or a remaining time of 0 leaves the row out.
  const left = fault.backup?.backupRunLeftTime
  return {
    title: 'page.fault.detail.title',
    broken: { look: reported ? '' : 'fault', level: t('page.device.edit.fault'), code: errorCode, name: errorName },
    cards: [
      {
        title: 'pages.fault.fault-detail.index.故障及报修',
        facts: [
          { label: 'page.fault.detail.startTime', value: zoned(fault.prjStartTime) || '—' },
          ...(left
            ? [
                {
                  label: 'page.fault.backupText' as const,
                  value: `${left} ${t('page.fault.unit')}`,
                  look: 'warn' as const,
                },
              ]
            : []),
          {
            label: 'pages.water.detail.hasReportRepair',
            value: t(reported ? 'page.fault.isRepair' : 'page.fault.noRepair'),
            look: isDomestic && !reported ? 'bad' : undefined,
          },
          ...(reported
            ? [
                ...orderFacts(fault),
                {
                  label: 'pages.fault.fault-detail.index.服务反馈' as const,
                  value: fault.askOrderId ? t('page.fault.detail.heplerFeebackTip') : '-',
                },
              ]
            : []),
        ],
      },
      device,
    ],
    repairs: Number(maintenanceStatus) === 0 ? fault : undefined,
  }
}

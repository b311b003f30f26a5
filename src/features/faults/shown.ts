import type { FaultRecord } from '@/api/calls/faults'
import { t } from '@/locale'

/** What a card says about a fault, whatever machine has it. */
export interface ShownFault {
  /** how bad it is, in a word */
  level: string
  look: 'fault' | 'warn' | ''
  /** whether it is new or over, in lists that hold both */
  when?: string
  device: string
  code?: string
  name?: string
  /** where the machine stands, or when it failed */
  note?: string
  /** hours for which the machine still runs */
  left?: number | string
  /** whether somebody has reported it; left out when it is over */
  reported?: boolean
  /** the state of the repair in words, shown in place of `received` */
  progress?: string
  /** whether the service has taken the order, as far as that is told */
  received?: boolean
}

export function showFault(fault: FaultRecord): ShownFault {
  const reported = Number(fault.maintenanceStatus) === 1
  return {
    level: t('page.device.edit.fault'),
    look: reported ? '' : 'fault',
    device: fault.deviceName,
    code: fault.errorCode,
    name: fault.errorName,
    note: fault.areaName,
    left: fault.backup?.backupRunLeftTime,
    reported,
    received: !!fault.serviceOrderNo,
  }
}

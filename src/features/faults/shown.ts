import type { FaultRecord } from '@/api/calls/faults'
import { t } from '@/locale'

/** What a card says about a fault, whatever machine has it. */
export interface ShownFault {
  /** how bad it is, in a word */
  level: string
  look: 'fault' | 'warn' | ''
  /** where old and new ones stand together: which it is */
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
  /** how far the repair is, in words: said in place of the next */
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

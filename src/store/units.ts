import { CallError } from '@/api/client'
import { tellChange } from '@/api/fresh'
import { t } from '@/locale'
import { appEvent, handover } from '@/shell/events'
import { toast } from '@/shell/notices'

/** The filter with which a home page opens the device tab, so that it lists what the tapped figure has counted. */
export const homeToDevices = handover<Record<string, unknown>>('home_to_device_params')

/** A command to one unit has ended, successfully or not, or its record was changed: whoever shows it asks again. */
export const unitSettled = appEvent<{ nid: string }>()

/**
 * Many units were sent a command or new names. They need a moment to obey, so what is shown may be out of date. It names
 * those that have got it for certain, as far as this phone knows.
 */
export const unitsTold = appEvent<readonly string[]>()

/**
 * Awaits a call that changes many units, by their `nids`, and emits `unitsTold`, also if no answer came: the units may
 * have obeyed.
 */
export async function telling<T>(answer: Promise<T>, nids: readonly string[] = []): Promise<T> {
  try {
    const heard = await answer
    unitsTold.emit(nids)
    return heard
  } catch (error) {
    if (error instanceof CallError && !error.answer) {
      unitsTold.emit([])
      toast(t('common.unheard'))
    }
    throw error
  }
}

// lists and cards that show them ask again too
unitSettled.on(() => tellChange())
unitsTold.on(() => tellChange({ obeyed: true }))

/** The units that the next page is to command. */
export const chosenUnits = handover<{
  units: readonly { nid: string; name?: string }[]
  /** the first ones, so many, were out of sight when they were handed over */
  away?: number
  /** reads them again, maybe among others */
  read?(): Promise<readonly { nid: string }[]>
}>('control_device_info')

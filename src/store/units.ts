import { CallError } from '@/api/client'
import { tellChange } from '@/api/fresh'
import { t } from '@/locale'
import { appEvent, handover } from '@/shell/events'
import { toast } from '@/shell/notices'

/** What a home page wants the device tab to show: the fields of the kind's filter that it has counted by. */
export const homeToDevices = handover<Record<string, unknown>>('home_to_device_params')

/** A command to one unit has ended, well or not, or its record was changed: whoever shows the unit asks for it again. */
export const unitSettled = appEvent<{ nid: string }>()

/** Many units were told a command or a new name. They take a moment: what is known of them is no longer sure. */
export const unitsTold = appEvent()

/** Waits for the answer to what many units are told. Without one they may have heard it all the same. */
export async function telling<T>(answer: Promise<T>): Promise<T> {
  try {
    const heard = await answer
    unitsTold.emit()
    return heard
  } catch (error) {
    if (error instanceof CallError && !error.answer) {
      unitsTold.emit()
      toast(t('common.unheard'))
    }
    throw error
  }
}

// whatever else shows them asks again too
unitSettled.on(() => tellChange())
unitsTold.on(() => tellChange({ obeyed: true }))

/** The units that the next page is to command. */
export const chosenUnits = handover<readonly { nid: string; name?: string }[]>('control_device_info')

import { watch } from 'vue'
import type { ControlItem } from '@/api/calls/control'
import { t } from '@/locale'
import { handover } from '@/shell/events'
import { toast } from '@/shell/notices'
import type { CommandEditor } from './editor'
import type { Section } from './spec'

/** What a unit was told and has not done, for the page on which it is told once more. */
export const failedCommand = handover<readonly ControlItem[]>('failed_command')

/** Sets the command that has failed, so that it only has to be sent. `show` is given the section in which it stands. */
export function useFailedCommand(editor: CommandEditor, show: (section: Section) => void) {
  const failed = failedCommand.take()
  if (!failed) return
  const stop = watch(editor.ready, (ready) => {
    if (!ready) return
    stop()
    editor.repeat(failed)
    const section = (['normal', 'lock', 'eco'] as const).find((one) => editor.output(one).length)
    if (section) show(section)
    else if (!failed.some(({ name }) => name in editor.items.value)) toast(t('control.unknownHere'))
  })
}

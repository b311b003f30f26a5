import { watch } from 'vue'
import { t } from '@/locale'
import { notices } from '@/shell/notices'
import { top, type OpenPage } from '@/shell/stack'

/** How a change has ended, as far as the app says. */
export type Told = 'done' | 'not done' | 'unheard'

export const IN_THE_WAY = 'another schedule is in the way'
export const saved = () => [t('page.schedule.create.editSuccess'), t('page.schedule.createSuccess')]
const good = () => [
  ...saved(),
  t('page.shortcuts.successTip'),
  t('page.schedule.home.deleteScheduleSuccess'),
  t('page.schedule.home.onScheduleSuccess'),
  t('page.schedule.home.offScheduleSuccess'),
  t('page.heatPump.schedule.enable'),
  t('page.heatPump.schedule.disable'),
  t('page.group.createSuccess'),
  t('page.device.edit.editSuccess'),
  t('page.device.instructed'),
]
const bad = () => [
  t('common.notDone'),
  t('common.noAnswer'),
  t('common.wait'),
  t('acting.gone'),
  t('page.device.instructFail'),
  t('page.device.instructOffline'),
  t('schedule.staysOff'),
  IN_THE_WAY,
]

/** Hears what the app says to whoever changes something. `refusals` are the cloud's own words. */
export function listener(refusals: ReadonlySet<string>) {
  let said: string[] = []
  let form: OpenPage | undefined
  let last = 0
  const leave = watch(
    () => notices.toast,
    (now) => {
      if (!now || (form && top() !== form)) return
      if (last === Date.now()) said.pop() // it was replaced before anybody could read it
      last = Date.now()
      said.push(now.text)
    },
    { flush: 'sync' },
  )
  const verdict = (): Told | undefined => {
    for (const text of said) {
      if (good().includes(text)) return 'done'
      if (text === t('common.unheard')) return 'unheard'
      if (bad().includes(text) || refusals.has(text)) return 'not done'
    }
    return undefined
  }
  return {
    leave,
    /**
     * Forgets what was said before. With `page` only toasts count that come while it is in front: later ones are about
     * something else.
     */
    begin(page?: OpenPage) {
      said = []
      form = page
      last = 0
    },
    hear: (text: string) => void said.push(text),
    all: (): readonly string[] => said,
    /** how the change ended, by the first text that tells it */
    verdict,
  }
}

import { computed, ref, watch } from 'vue'
import { keepFresh } from '@/api/fresh'
import { newest } from '@/api/newest'
import { t, type TextKey } from '@/locale'
import { toast } from '@/shell/notices'
import { onPullDown, usePage } from '@/shell/page'
import type { CommandEditor } from './editor'
import { askBeforeLeaving } from './leaving'
import { commandsNow } from './send'
import type { Section } from './spec'

interface Subject {
  editor: CommandEditor
  /** a command was sent and has not ended yet */
  underWay(): boolean
  /** loads what is commanded again; gives what takes the answer, or nothing if there is none */
  load(): Promise<(() => void) | undefined>
  /** loads it once more before a command is sent, where that depends on more than the values of the commands */
  reload?(): Promise<void>
  /** why the commands of a section cannot be sent now, in words */
  refusal(section: Section): string | undefined
  /** ms before a command is sent: another one then replaces it, and leaving the page cancels it */
  pause?: number
  /** asked when commands have been set but not sent */
  question?: TextKey
  /** names these commands, where they may be out of sight */
  left?(): string
}

/**
 * The page on which a unit is commanded: it shows the unit as it is, looks at it once more before it sends, and asks
 * before commands are lost that were set and not sent.
 */
export function useUnitControl({ editor, underWay, load, reload, refusal, pause, question, left }: Subject) {
  const { shown } = usePage()

  const failed = ref(false)
  let known = false
  const looks = newest()
  // it may have been changed elsewhere; values that were set here and not carried out yet stay
  const again = keepFresh(async (_, further) => {
    const counts = looks.begin()
    failed.value = false
    try {
      const take = await load()
      if (!counts()) return
      take?.()
      known ||= !!take
      if (known) await further(() => editor.load(true))
    } catch {
      // the client has said why; what is known stays
    }
    if (counts()) failed.value = !known
  })
  void again()
  onPullDown(again)

  const waiting = ref(false)
  let latest = 0

  /** whether the commands of a section can be sent now; if not, the user has been told why */
  function canSend(section: Section) {
    const why = refusal(section) ?? (editor.output(section).length ? undefined : t('page.remote-control.noCommand'))
    if (why !== undefined) toast(why)
    return why === undefined
  }
  /**
   * What is to be sent, after another look at the unit. Nothing if it cannot be sent, if another command was sent
   * meanwhile or if the page was left. `begins` is called once the look begins.
   */
  async function wanted(section: Section = 'normal', begins?: () => void) {
    if (underWay() || !canSend(section)) return undefined
    begins?.()
    const mine = ++latest
    waiting.value = true
    if (pause) await new Promise((resolve) => setTimeout(resolve, pause))
    if (mine !== latest) return undefined
    // during the pause everything may have been set back
    const stands = (!pause || shown.value) && canSend(section)
    const controls = stands ? await commandsNow(editor, section, reload) : undefined
    if (mine !== latest) return undefined
    waiting.value = false
    return controls && !underWay() && canSend(section) ? controls : undefined
  }

  // what was set for a mode that others have changed is not sent any more
  watch(editor.overtaken, (is) => is && toast(t('control.changedMeanwhile')))

  askBeforeLeaving(
    () => {
      latest++ // cancels a command that is still waiting
      waiting.value = false
      return editor.unsent(underWay())
    },
    question,
    left,
  )

  return { failed, load: again, busy: computed(() => underWay() || waiting.value), wanted }
}

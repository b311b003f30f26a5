import { computed, onScopeDispose, reactive, ref } from 'vue'
import { CallError } from '@/api/client'
import { textOf } from '@/api/speech'
import { t } from '@/locale'
import { handover } from '@/shell/events'
import { toast } from '@/shell/notices'
import { pause } from '@/utils/pause'
import { answerTo } from './answer'
import { placeOf } from './attachment'

/** One message. Its text is empty while it is waited for. */
export interface Bubble {
  readonly id: number
  readonly mine: boolean
  text: string
  /** its text is complete */
  ended: boolean
  failed?: boolean
}

/** a question that was begun is still there after a look at another page */
export const begun = handover<string>('assistant_question')

const BEFORE = 500
const PER_CHARACTER = 50

/** A talk with the assistant: one question at a time, each with its answer, which is typed out once it is complete. */
export function useConversation() {
  const bubbles = reactive<Bubble[]>([])
  const doing = ref<'hearing' | 'answering'>()
  let conversation = ''
  let nextId = 1
  let now = new AbortController()
  onScopeDispose(() => now.abort())

  function say(mine: boolean, text: string, ended: boolean): Bubble {
    bubbles.push({ id: nextId++, mine, text, ended })
    return bubbles[bubbles.length - 1]!
  }
  say(false, t('page.chat.welcome'), true)

  /** Cancels whatever is going on, and returns the signal that cancels what begins now. */
  function begin(what: typeof doing.value): AbortSignal {
    now.abort()
    now = new AbortController()
    doing.value = what
    return now.signal
  }
  function forget(bubble: Bubble | undefined) {
    const at = bubbles.findIndex((one) => one === bubble)
    if (at >= 0) bubbles.splice(at, 1)
  }
  const waiting = () => bubbles.find(({ mine, text }) => mine && !text)

  async function ask(text: string, fileId?: string) {
    if (!text || doing.value === 'answering') return
    forget(waiting())
    const signal = begin('answering')
    say(true, text, true)
    const reply = say(false, '', false)
    try {
      await pause(BEFORE, signal)
      const { answer, conversation: id } = await answerTo(text, conversation, fileId, signal)
      conversation = id
      for (const character of answer) {
        await pause(PER_CHARACTER, signal)
        reply.text += character
      }
      reply.failed = !answer
    } catch (error) {
      if (signal.aborted) return
      if (!(error instanceof CallError)) console.warn(error)
      reply.failed = true
    }
    reply.ended = true
    doing.value = undefined
  }

  /** Asks a question that was spoken. Its bubble stays empty until the speech has been turned into text. */
  async function hear(recording: File, fileId: () => string | undefined) {
    if (doing.value === 'answering') return
    forget(waiting())
    const signal = begin('hearing')
    const bubble = say(true, '', false)
    try {
      const text = await textOf(recording, placeOf(recording), signal)
      if (signal.aborted) return
      if (text) return await ask(text, fileId())
    } catch (error) {
      if (signal.aborted) return
      console.warn(error)
    }
    forget(bubble)
    doing.value = undefined
    toast(t('page.chat.notHeard'))
  }

  function stop() {
    const was = doing.value
    begin(undefined)
    if (was === 'hearing') return forget(waiting())
    const reply = bubbles[bubbles.length - 1]
    if (was && reply) Object.assign(reply, { text: `${reply.text}...`, ended: true })
  }

  return {
    bubbles,
    busy: computed(() => doing.value !== undefined),
    answering: computed(() => doing.value === 'answering'),
    ask,
    hear,
    stop,
  }
}

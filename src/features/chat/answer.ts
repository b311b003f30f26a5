import { stream } from '@/api/client'
import { comesWhole } from '@/shell/phone/ownHttp'
import { session } from '@/store/session'
import { anySignal } from '@/utils/signals'
import { serverEvents } from './events'

interface ChatEvent {
  event?: string
  answer?: string
  conversation_id?: string
}

/** after so many milliseconds without data the answer is given up */
const quiet = () => (comesWhole() ? 300_000 : 60_000)

/** Asks the assistant about the current project and waits for the whole answer. */
export async function answerTo(text: string, conversation: string, fileId: string | undefined, signal: AbortSignal) {
  const project = session.project.value
  const ask = {
    text,
    conversation_id: conversation,
    projectId: project?.id,
    projectCode: project?.code,
    // the service accepts no other type, whatever the file is
    files: fileId ? [{ type: 'image', transfer_method: 'local_file', upload_file_id: fileId }] : undefined,
  }
  const dead = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const listen = () => {
    clearTimeout(timer)
    timer = setTimeout(() => dead.abort(), quiet())
  }
  let answer = ''
  listen()
  try {
    const body = await stream('/apps-cloud-manager/v1/aigc/chat', ask, anySignal(signal, dead.signal))
    for await (const data of serverEvents(body)) {
      listen()
      const event = read(data)
      if (event.event === 'message') answer += event.answer ?? ''
      if (event.event === 'message_end') return { answer, conversation: event.conversation_id ?? '' }
    }
  } finally {
    clearTimeout(timer)
  }
  throw new Error('the answer broke off')
}

function read(data: string): ChatEvent {
  try {
    return (JSON.parse(data) as ChatEvent | null) ?? {}
  } catch {
    return {} // what is not JSON only keeps the connection open
  }
}

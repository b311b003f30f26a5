/*
 * Answers the assistant's calls: speech is tried first, then a file upload or a question is
 * handled for a signed-in person who holds the right to ask. An upload gives back an id that a
 * later question can name. The reply is worked out whole and then streamed in small pieces as
 * server-sent events. Both maps tie their ids to a person, and a question can use only its own
 * person's files and conversations.
 */
import { Refusal, troubles, type Call } from '../core/serve'
import { findSession, type Person } from '../people'
import { has } from '../projects'
import { reply } from './answers'
import { fileIn, json, keep, refused, type ChatRequest } from './request'
import { speech } from './speech'

/** The assistant answers piece by piece, which endpoints made by `serve` cannot. */
const CHAT = '/apps-cloud-manager/v1/aigc/chat'
const FILES = '/apps-cloud-manager/v1/aigc/files/upload'
const PACE = 40

/** files sent to the assistant: nobody reads them here, so only the name is kept */
const files = new Map<string, { of: Person; name: string }>()
const conversations = new Map<string, Person>()

/** True when the call was one of the assistant's. */
export async function assistant(asked: ChatRequest): Promise<boolean> {
  const { api, centre, request, response } = asked
  const [session, person] = findSession(String(request.headers['sso-session'] ?? ''), centre) ?? []
  if (await speech(asked, person)) return true
  if (api !== CHAT && api !== FILES) return false
  if (!session || !person) json(response, refused('Your session is over. Please sign in again.', 1001))
  else if (!has({ person }, 'askAssistant')) json(response, refused('You may not do this / 您没有此权限', 403))
  else if (api === FILES) {
    const file = await fileIn(asked)
    json(
      response,
      // some senders add the path on their own machine to the name
      file
        ? { success: true, data: { id: keep(files, { of: person, name: file.name.replace(/^.*[/\\]/, '') }) } }
        : refused('Send one file of 10 MB at most / 仅支持一个 10 MB 以内的文件'),
    )
  } else await talk(asked, { session, person, centre })
  return true
}

async function talk({ body, response }: ChatRequest, caller: Pick<Call, 'session' | 'person' | 'centre'>) {
  const ask = JSON.parse(String(body)) as Record<string, unknown>
  const question = String(ask.text ?? '').slice(0, 5000)
  // A single Chinese character in the question makes the whole answer Chinese.
  const call: Call = { ...caller, language: /[\u4e00-\u9fff]/.test(question) ? 'cn' : 'en' }
  const trouble = troubles.get('chat')
  if (trouble?.refuse) return json(response, refused(trouble.refuse))

  const [sent] = Array.isArray(ask.files) ? (ask.files as { upload_file_id?: string }[]) : []
  const file = files.get(String(sent?.upload_file_id))
  let text: string
  try {
    text = reply(question, file?.of === call.person ? file.name : undefined, ask.projectId, call)
  } catch (error) {
    // Refusals can still go out as plain JSON because the head of the stream has not been written
    // yet; other errors go on to the caller.
    if (!(error instanceof Refusal)) throw error
    return json(response, refused(error.message, error.code))
  }
  const known = String(ask.conversation_id || '')
  // An id that is unknown or belongs to another person is replaced by a new one.
  const conversation_id = conversations.get(known) === call.person ? known : keep(conversations, call.person)

  response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-cache' })
  const tell = (event: object) => response.write(`data: ${JSON.stringify(event)}\n\n`)
  // Unlike a dot, [^] also takes line breaks, so none is lost: 30 characters give pieces of 12, 12
  // and 6.
  const pieces = text.match(/[^]{1,12}/g) ?? []
  for (const [i, answer] of pieces.entries()) {
    await new Promise((resolve) => setTimeout(resolve, trouble?.delay ?? PACE))
    if (response.destroyed) return // the asker has gone
    // With 5 pieces, those at 0 to 2 go out and the connection breaks at 3, without a message_end.
    if (trouble?.cut && i >= pieces.length / 2) return void response.destroy()
    tell({ event: 'message', answer, conversation_id })
  }
  tell({ event: 'message_end', conversation_id })
  response.end()
}

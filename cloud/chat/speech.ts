import { now } from '../core/clock'
import type { Person } from '../people'
import { fileIn, json, keep, refused, type ChatRequest } from './request'

/**
 * Stands in for the file store and for the gate to the outside service that turns speech into text. That gate checks
 * the session and adds the service's key. Nobody listens here: whatever is said, the same question comes back.
 */
const STORE = '/apps-cloud-manager/v1/ossFile/importFile'
const JOBS = '/v1/services/audio/asr/transcription'
const JOB = '/v1/tasks/'
const RECORDING = '/v1/recordings/'
const TRANSCRIPT = '/v1/transcripts/'
const TAKES = 2500

const recordings = new Map<string, { type: string; bytes: Buffer }>()
const jobs = new Map<string, { of: Person; due: number; cn: boolean }>()

export async function speech(asked: ChatRequest, person: Person | undefined): Promise<boolean> {
  const { api, body, request, response } = asked
  const base = `http://${request.headers.host}/api`
  const after = (start: string) => (api.startsWith(start) ? api.slice(start.length) : undefined)

  // as with signed addresses, whoever knows one may read, also without a session
  const recording = recordings.get(after(RECORDING) ?? '')
  if (recording) {
    response.writeHead(200, { 'Content-Type': recording.type }).end(recording.bytes)
    return true
  }
  const heard = jobs.get(after(TRANSCRIPT) ?? '')
  if (heard) {
    json(response, { transcripts: [{ text: heard.cn ? '现在有多少台设备在运行？' : 'How many units are running?' }] })
    return true
  }

  const id = after(JOB)
  if (api !== STORE && api !== JOBS && id === undefined) return false
  if (!person) json(response, refused('Your session is over. Please sign in again.', 1001))
  else if (api === STORE) {
    const file = await fileIn(asked)
    if (!file || !/^(audio|video)\//.test(file.type)) json(response, refused('This is no recording / 不是录音文件'))
    else {
      const kept = { type: file.type, bytes: Buffer.from(await file.arrayBuffer()) }
      json(response, { success: true, data: { signatureUrl: `${base}${RECORDING}${keep(recordings, kept)}` } })
    }
  } else if (api === JOBS) {
    const { input } = JSON.parse(String(body)) as { input?: { file_urls?: string[] } }
    const known = recordings.has(String(input?.file_urls?.[0]).split(RECORDING)[1] ?? '')
    const cn = String(request.headers['accept-language']).startsWith('zh')
    json(response, {
      output: known
        ? { task_id: keep(jobs, { of: person, due: now() + TAKES, cn }), task_status: 'PENDING' }
        : { task_status: 'FAILED' },
    })
  } else {
    const job = jobs.get(id!)
    const done = job?.of === person && now() >= job.due
    json(response, {
      output: done
        ? { task_id: id, task_status: 'SUCCEEDED', results: [{ transcription_url: `${base}${TRANSCRIPT}${id}` }] }
        : { task_id: id, task_status: job?.of === person ? 'RUNNING' : 'FAILED' },
    })
  }
  return true
}

/*
 * Uploads a recording, starts a transcription job for the address that the upload gives back, and
 * asks for the job's state until it has ended or the rounds are used up. The text is fetched last,
 * from an address in the finished job. One signal stops the requests and the pauses between them.
 */
import { build } from '@/config/build'
import { send } from '@/shell/phone/http'
import { sessionToken } from '@/store/keys'
import { pause } from '@/utils/pause'
import { joined, upload } from './client'

interface Job {
  task_id?: string
  task_status?: string
  results?: { transcription_url?: string }[]
}
const UNFINISHED = ['PENDING', 'RUNNING']
const PAUSE = 1500
/**
 * With pauses of 1500 ms, 80 rounds wait 120 seconds at most, not counting the requests
 * themselves.
 */
const ROUNDS = 80

async function ask(path: string, body: object | undefined, signal: AbortSignal): Promise<Job> {
  const response = await send(joined(build.SPEECH_API_BASE, path), {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      'X-DashScope-Async': 'enable',
      'Sso-Session': sessionToken.get() ?? '',
    },
    body: body && JSON.stringify(body),
    signal,
  })
  return ((await response.json()) as { output?: Job }).output ?? {}
}

/** Turns a recording into text. It is uploaded to `place`, from where the speech service fetches it. */
export async function textOf(recording: File, place: string, signal: AbortSignal): Promise<string> {
  const form = new FormData()
  form.append('file', recording)
  form.append('fileFullName', place)
  const { data } = await upload<{ signatureUrl: string }>('/apps-cloud-manager/v1/ossFile/importFile', form)
  // The upload is not given the signal, so an abort during it takes effect here, before a job is
  // started.
  signal.throwIfAborted()
  let job = await ask(
    '/api/v1/services/audio/asr/transcription',
    { model: 'paraformer-v2', input: { file_urls: [data?.signatureUrl] } },
    signal,
  )
  const id = job.task_id
  // Without an id there is nothing to ask for; a missing status counts as ended.
  for (let round = 0; id && UNFINISHED.includes(job.task_status ?? '') && round < ROUNDS; round++) {
    await pause(PAUSE, signal)
    job = await ask(`/api/v1/tasks/${encodeURIComponent(id)}`, undefined, signal)
  }
  const address = job.results?.[0]?.transcription_url
  if (!address) throw new Error(`nothing was understood: ${job.task_status}`)
  const { transcripts } = (await (await send(address, { signal })).json()) as { transcripts?: { text?: string }[] }
  return transcripts?.[0]?.text?.trim() ?? ''
}

import { randomUUID } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'

/** What the assistant's calls share: they bring files or are answered by streams. */
const MOST = 10_000_000
const KEPT = 200

export interface ChatRequest {
  /** the path behind "/api" */
  api: string
  centre: string
  body?: Buffer
  request: IncomingMessage
  response: ServerResponse
}

export const json = (response: ServerResponse, record: unknown) =>
  void response.writeHead(200, { 'Content-Type': 'application/json' }).end(JSON.stringify(record))
export const refused = (errorMsg: string, errorCode = 400) => ({ success: false, errorCode, errorMsg })

/** The one file of a form, if it is there and small enough. */
export async function fileIn({ body, request }: ChatRequest): Promise<File | undefined> {
  const headers = { 'Content-Type': String(request.headers['content-type']) }
  const form = await new Response(new Uint8Array(body ?? []), { headers }).formData().catch(() => undefined)
  const file = form?.get('file')
  return file && typeof file !== 'string' && file.size && file.size <= MOST ? file : undefined
}
export function keep<T>(map: Map<string, T>, value: T): string {
  const id = randomUUID()
  map.set(id, value)
  for (const old of map.keys()) if (map.size > KEPT) map.delete(old)
  return id
}

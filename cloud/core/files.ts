/*
 * Lists the files of a folder once, then answers requests from that list, reading and compressing
 * a file when it is first asked for and keeping the result. Paths of the app's own pages get
 * `index.html`. Without a folder the list is empty and each request ends in 404.
 */
import { existsSync, readdirSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join, relative, sep } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.wasm': 'application/wasm',
  '.woff2': 'font/woff2',
}

const WAYS = { br: promisify(brotliCompress), gzip: promisify(gzip) }
/**
 * Brotli's default is 11, the slowest; 9 costs less time at the first request.
 */
const QUALITY = { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }
const packs = (type: string) => /text|json|svg|wasm/.test(type)

/** Serves the built app from memory, compressed as by a real host. */
export function appFiles(folder: string | undefined) {
  // A path is only looked up in this set, never joined to the folder unchecked. Files added later
  // are not found.
  const names = new Set(
    folder && existsSync(folder)
      ? readdirSync(folder, { withFileTypes: true, recursive: true })
          .filter((file) => file.isFile())
          .map((file) => '/' + relative(folder, join(file.parentPath, file.name)).split(sep).join('/'))
      : [],
  )
  /** by file name and compression */
  const kept = new Map<string, Promise<Buffer>>()
  async function load(name: string, way?: keyof typeof WAYS): Promise<Buffer> {
    const plain = await readFile(join(folder!, name))
    return way ? WAYS[way](plain, way === 'br' ? QUALITY : {}) : plain
  }

  return async (request: IncomingMessage, response: ServerResponse, path: string) => {
    const name = names.has(path) ? path : '/index.html'
    // `/devices` gets the index page, but a missing `/assets/old.js` has a dot and gets 404
    // instead of HTML.
    if (!names.has(name) || (path.includes('.') && name !== path)) return void response.writeHead(404).end()
    const type = TYPES[extname(name)] ?? 'application/octet-stream'
    const accepts = String(request.headers['accept-encoding'] ?? '')
    const way = packs(type) ? (['br', 'gzip'] as const).find((one) => accepts.includes(one)) : undefined
    const key = `${way} ${name}`
    const body = kept.get(key) ?? load(name, way)
    // The promise is kept before it is awaited, so requests at the same time share one reading.
    kept.set(key, body)
    const bytes = await body
    response.writeHead(200, {
      'Content-Type': type,
      'Cache-Control': path.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
      ...(way ? { 'Content-Encoding': way } : {}),
    })
    response.end(bytes)
  }
}

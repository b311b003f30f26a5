import { readFileSync, readdirSync, existsSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join, relative, sep } from 'node:path'
import { brotliCompressSync, constants, gzipSync } from 'node:zlib'

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.woff2': 'font/woff2',
}

interface Kept {
  type: string
  plain: Buffer
  packed?: { br: Buffer; gzip: Buffer }
}

/** Serves the built app from memory, packed as a real host would. */
export function appFiles(folder: string | undefined) {
  const names = new Set(
    folder && existsSync(folder)
      ? readdirSync(folder, { withFileTypes: true, recursive: true })
          .filter((file) => file.isFile())
          .map((file) => '/' + relative(folder, join(file.parentPath, file.name)).split(sep).join('/'))
      : [],
  )
  const kept = new Map<string, Kept>()

  function load(name: string): Kept {
    const plain = readFileSync(join(folder!, name))
    const type = TYPES[extname(name)] ?? 'application/octet-stream'
    const packs = /text|json|svg/.test(type)
    const file = {
      type,
      plain,
      packed: packs
        ? { br: brotliCompressSync(plain, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }), gzip: gzipSync(plain) }
        : undefined,
    }
    kept.set(name, file)
    return file
  }

  return (request: IncomingMessage, response: ServerResponse, path: string) => {
    const name = names.has(path) ? path : '/index.html'
    if (!names.has(name) || (path.includes('.') && name !== path)) return void response.writeHead(404).end()
    const { type, plain, packed } = kept.get(name) ?? load(name)
    const accepts = String(request.headers['accept-encoding'] ?? '')
    const way = packed && (accepts.includes('br') ? 'br' : accepts.includes('gzip') ? 'gzip' : undefined)
    response.writeHead(200, {
      'Content-Type': type,
      'Cache-Control': path.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
      ...(way ? { 'Content-Encoding': way } : {}),
    })
    response.end(way ? packed![way] : plain)
  }
}

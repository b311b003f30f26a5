import { ReadableStream, TextDecoderStream } from 'node:stream/web'
import { vi } from 'vitest'

// a busy machine may need longer than the usual second
const { waitFor } = vi
vi.waitFor = (call, options) => waitFor(call, typeof options === 'object' ? options : { timeout: options ?? 30_000 })

// browsers have them, jsdom does not
for (const [name, value] of Object.entries({ ReadableStream, TextDecoderStream }))
  if (!(name in globalThis)) Object.assign(globalThis, { [name]: value })

import { ReadableStream, TextDecoderStream } from 'node:stream/web'
import { vi } from 'vitest'
import { setClock } from '../cloud/core/clock'

// a busy machine may need longer than the usual second
const { waitFor } = vi
vi.waitFor = (call, options) => waitFor(call, typeof options === 'object' ? options : { timeout: options ?? 120_000 })

// browsers have them, jsdom does not
for (const [name, value] of Object.entries({ ReadableStream, TextDecoderStream }))
  if (!(name in globalThis)) Object.assign(globalThis, { [name]: value })

// however long a test takes, in the local cloud no time passes but what it lets pass
setClock(Date.now(), 0)

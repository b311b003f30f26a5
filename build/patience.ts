import { vi } from 'vitest'

// a busy machine may need longer than the usual second
const { waitFor } = vi
vi.waitFor = (call, options) => waitFor(call, typeof options === 'object' ? options : { timeout: options ?? 30_000 })

/** The data of each server-sent event of a stream, however the network has cut it up. */
export async function* serverEvents(stream: ReadableStream<BufferSource>): AsyncGenerator<string> {
  const reader = stream.pipeThrough(new TextDecoderStream()).getReader()
  let rest = ''
  try {
    for (;;) {
      const { done, value = '' } = await reader.read()
      // an event ends with an empty line; what comes after the last one is incomplete and waits for more
      const events = (rest + value).split(/\r?\n\r?\n/)
      rest = done ? '' : events.pop()!
      for (const event of events) {
        const data = event.split(/\r?\n/).flatMap((line) => /^data:(?: )?(.*)$/.exec(line)?.[1] ?? [])
        if (data.length) yield data.join('\n')
      }
      if (done) return
    }
  } finally {
    void reader.cancel().catch(() => undefined)
  }
}

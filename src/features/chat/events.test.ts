import { expect, test } from 'vitest'
import { serverEvents } from './events'

const text = 'data: {"a":1}\r\n\r\n: a sign of life\n\nevent: message\ndata: 你好\ndata: 2\n\ndata:last'

test.each([1, 2, 3, 7, 1000])('events are whole when the network cuts every %i bytes', async (size) => {
  const bytes = new TextEncoder().encode(text)
  const stream = new ReadableStream<BufferSource>({
    start(control) {
      for (let at = 0; at < bytes.length; at += size) control.enqueue(bytes.slice(at, at + size))
      control.close()
    },
  })
  const found: string[] = []
  for await (const data of serverEvents(stream)) found.push(data)
  expect(found).toEqual(['{"a":1}', '你好\n2', 'last'])
})

/*
 * Checks the reconnecting socket client against fake sockets, a fake port and fake timers. The
 * tests change what the port answers or fire a socket's handlers by hand, then move the clock and
 * look at the sockets that were opened. The clock is moved slightly further than the delay in
 * question, such as 1100 ms for a retry after 1000.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { tenantSocket, type SocketPort } from './tenantSocket'

class FakeSocket {
  readyState = 0
  token?: string
  sent: string[] = []
  onopen?: () => void
  onclose?: () => void
  onmessage?: (event: { data: string }) => void
  send = (text: string) => void this.sent.push(text)
  /**
   * Reports the close in a microtask, after the caller has finished, so the client's handler runs
   * when the client's own state has already moved on.
   */
  close = vi.fn(() => {
    this.readyState = 3
    queueMicrotask(() => this.onclose?.())
  })
  opens() {
    this.readyState = 1
    this.onopen?.()
  }
}

let sockets: FakeSocket[]
let port: SocketPort & { user?: string; up: boolean; said: string[] }

beforeEach(() => {
  vi.useFakeTimers()
  sockets = []
  port = {
    user: 'u1',
    up: true,
    said: [],
    target() {
      return this.user ? { url: `ws://cloud/${this.user}`, token: 't' } : undefined
    },
    online: async () => port.up,
    open(_, protocols) {
      const socket = new FakeSocket()
      socket.token = protocols[0]
      sockets.push(socket)
      return socket as unknown as WebSocket
    },
    opened: vi.fn(),
    message: ({ currentTenantName }) => void port.said.push(currentTenantName),
  }
})
afterEach(() => vi.useRealTimers())

const alive = () => sockets.filter((socket) => socket.readyState < 2)

test('several connects leave one socket, which is kept alive and opened again after a close', async () => {
  const client = tenantSocket(port)
  void client.connect()
  void client.connect()
  // Each call outdates the one before while that still waits for `online()`, so only the third
  // opens a socket.
  await client.connect()
  expect(alive()).toHaveLength(1)
  alive()[0]!.opens()
  await vi.advanceTimersByTimeAsync(10_500)
  // The pings went out at 5000 and 10000 ms.
  expect(alive()[0]!.sent).toHaveLength(2)
  alive()[0]!.close()
  await vi.advanceTimersByTimeAsync(1100)
  expect(alive()).toHaveLength(1)
  expect(port.opened).toHaveBeenCalledTimes(1)
  alive()[0]!.opens()
  expect(port.opened).toHaveBeenCalledTimes(2) // something may have been told meanwhile
})

test('offline it waits for the network; without a user it does nothing', async () => {
  port.up = false
  const client = tenantSocket(port)
  await client.connect()
  await vi.advanceTimersByTimeAsync(3000)
  expect(sockets).toHaveLength(0)
  port.up = true
  // Being offline does not count as a refusal, so the wait stays at 1000 ms and the attempt at
  // 4000 finds the network.
  await vi.advanceTimersByTimeAsync(1100)
  expect(alive()).toHaveLength(1)

  client.close()
  port.user = undefined
  await vi.advanceTimersByTimeAsync(5000)
  expect(alive()).toHaveLength(0)
})

test('a lost line is opened anew, however late the old socket notices that it is closed', async () => {
  const client = tenantSocket(port)
  await client.connect()
  const [old] = sockets
  old!.close = vi.fn() // offline nobody answers the farewell
  old!.opens()
  port.up = false
  await vi.advanceTimersByTimeAsync(7000)
  port.up = true
  // Newer attempts have begun by now, so this must not set another retry: the one planned at 7000
  // ms opens the second socket at 8000.
  old!.onclose?.()
  await vi.advanceTimersByTimeAsync(1100)
  expect(sockets).toHaveLength(2)
})

test('it hands on readable messages only, and none of a socket that was closed', async () => {
  const client = tenantSocket(port)
  await client.connect()
  const [socket] = sockets
  socket!.opens()
  socket!.onmessage?.({ data: 'nonsense' })
  socket!.onmessage?.({ data: '{"data":{}}' })
  socket!.onmessage?.({ data: '{"data":{"currentTenantId":"2","currentTenantName":"Two"}}' })
  client.close()
  socket!.onmessage?.({ data: '{"data":{"currentTenantId":"3","currentTenantName":"Three"}}' })
  expect(port.said).toEqual(['Two'])
})

test('a cloud that refuses the token is asked without it, and one that refuses both ever more rarely', async () => {
  const client = tenantSocket(port)
  await client.connect()
  for (let time = 0; time < 3600; time++) {
    await vi.advanceTimersByTimeAsync(1000)
    for (const socket of alive()) socket.close()
  }
  expect(sockets.slice(0, 3).map(({ token }) => token)).toEqual(['t', undefined, 't'])
  // The waits double from 1 s to 512 s and then stay at 600 s, which makes about 15 sockets in the
  // hour.
  expect(sockets.length).toBeLessThan(20)
  await vi.advanceTimersByTimeAsync(600_000)
  alive()[0]!.opens()
  // Long enough for the first ping, which sets the wait back to 1000 ms.
  await vi.advanceTimersByTimeAsync(6000)
  const { token } = alive()[0]!
  alive()[0]!.close()
  await vi.advanceTimersByTimeAsync(1100)
  expect(
    alive().map((socket) => socket.token),
    'what was let in comes again, and soon',
  ).toEqual([token])
})

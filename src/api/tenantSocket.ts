/** The socket on which the cloud tells that the user now works in another tenant. Everything it needs is handed in. */
export interface SocketPort {
  /** where to connect for the signed-in user, and with which token; nothing when nobody is signed in */
  target(): { url: string; token: string } | undefined
  online(): Promise<boolean>
  /** fails if there can be no such socket, for example because a token has letters that no protocol may have */
  open(url: string, protocols: string[]): WebSocket
  /** it is open: what was told before that, nobody has heard */
  opened(): void
  message(record: { currentTenantId: string; currentTenantName: string }): void
}

const PING = 5000
const AGAIN = 1000
const LONGEST = 600_000

export function tenantSocket(port: SocketPort) {
  let socket: WebSocket | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let run = 0 // number of the latest attempt: an older one that wakes up late ends
  let refused = 0 // attempts since a socket last stayed open
  /** The token goes as the socket's protocol. A cloud that knows none refuses that, and is asked without it. */
  let withToken = true

  function close() {
    run++
    clearTimeout(timer)
    const old = socket
    socket = undefined
    old?.close(1000)
  }

  async function connect(): Promise<void> {
    if (!port.target()) return
    close()
    const mine = run
    const online = await port.online().catch(() => false)
    const target = port.target()
    if (mine !== run || !target) return
    const again = () => {
      if (mine !== run) return // the timer is that of a newer attempt
      clearTimeout(timer)
      timer = setTimeout(connect, Math.min(AGAIN * 2 ** Math.max(0, refused - 1), LONGEST))
    }
    if (!online) return again()

    refused++
    let now: WebSocket
    try {
      now = port.open(target.url, withToken ? [target.token] : [])
    } catch {
      withToken = !withToken
      return again()
    }
    socket = now
    const ping = async () => {
      refused = 0
      if (now.readyState === 1) now.send('{"command":"ping"}')
      timer = setTimeout(ping, PING)
      if (!(await port.online().catch(() => false)) && mine === run) void connect()
    }
    let opened = false
    now.onopen = () => {
      opened = true
      if (mine !== run) return
      timer = setTimeout(ping, PING)
      port.opened()
    }
    now.onclose = () => {
      if (!opened && mine === run) withToken = !withToken
      again()
    }
    now.onmessage = ({ data }) => {
      if (mine !== run) return
      try {
        const record = (JSON.parse(String(data)) as { data?: { currentTenantId?: string; currentTenantName?: string } })
          .data
        if (record?.currentTenantId)
          port.message({ currentTenantId: record.currentTenantId, currentTenantName: record.currentTenantName ?? '' })
      } catch {
        // not for this app
      }
    }
  }

  return { connect, close }
}

/** The socket on which the cloud tells that the user now works in another tenant. Everything it needs is handed in. */
export interface SocketPort {
  /** where to connect for the signed-in user, and with which token; nothing when nobody is signed in */
  target(): { url: string; token: string } | undefined
  online(): Promise<boolean>
  open(url: string, token: string): WebSocket
  message(record: { currentTenantId: string; currentTenantName: string }): void
}

const PING = 5000
const AGAIN = 1000

export function tenantSocket(port: SocketPort) {
  let socket: WebSocket | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let run = 0 // number of the latest attempt: an older one that wakes up late ends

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
      clearTimeout(timer)
      if (mine === run) timer = setTimeout(connect, AGAIN)
    }
    if (!online) return again()

    let now: WebSocket
    try {
      now = port.open(target.url, target.token)
    } catch {
      return again()
    }
    socket = now
    const ping = async () => {
      if (now.readyState === 1) now.send('{"command":"ping"}')
      timer = setTimeout(ping, PING)
      if (!(await port.online().catch(() => false)) && mine === run) void connect()
    }
    now.onopen = () => {
      if (mine === run) timer = setTimeout(ping, PING)
    }
    now.onclose = again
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

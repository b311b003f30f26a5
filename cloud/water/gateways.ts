import { randomBytes } from 'node:crypto'
import type { Machine } from '../building/chiller'
import { chance, dayText, now } from '../core/clock'
import { paged, serve } from '../core/serve'
import { opens, seal } from '../people'
import { DAY, zoneOf } from './course'
import { machinesByCode } from './find'
import { rounded } from './gauges'

/** Each machine has a gateway of its own, which reaches the cloud by mobile data. */
export const gatewayOf = ({ nid }: Machine) =>
  nid.replace(/^n(\d+)-(\d+)$/, (_, site, i) => `GW${site}${i.padStart(4, '0')}`)
export const nidBehind = (gatewaySn: unknown) =>
  String(gatewaySn).replace(/^GW(\d+)(\d{4})$/, (_, site, i) => `n${site}-${Number(i)}`)

const PLAN = 100
function traffic(machine: Machine): number {
  const zone = zoneOf(machine)
  const [, month, day] = dayText(now(), zone).split('-').map(Number) as [number, number, number]
  // one card is always above its plan
  const much = machine.nid.endsWith('-2') ? 1.1 : chance(machine.nid, month, 'traffic') * 0.3
  const part = (day - 1 + ((now() / DAY + zone / 24) % 1)) / 31
  return rounded(PLAN * (much + 0.5 * part), 2)
}

interface Password {
  id: string
  sealed: string
  /** a random text that pages get instead of the password, and may send instead of it */
  standIn: string
}
const passwords = new WeakMap<Machine, Password>()
export const passwordOf = (machine: Machine) => passwords.get(machine)

/** Keeps only a hash of the password. */
export function setPassword(machine: Machine, text: string) {
  // the page has sent back the stand-in: the password stays as it is
  if (passwords.get(machine)?.standIn === text) return
  const id = passwords.get(machine)?.id ?? randomBytes(6).toString('hex')
  passwords.set(machine, { id, sealed: seal(text), standIn: randomBytes(5).toString('hex') })
}
/** Whether `text` is the password of a chiller's gateway, or its stand-in. Where none was set it has to be empty. */
export function knows(machine: Machine, text: string): boolean {
  const password = passwords.get(machine)
  return password ? text === password.standIn || opens(password.sealed, text) : !text
}

serve({
  queryDeviceFlowList: (ask, call) =>
    paged(machinesByCode(call, ask.projectCode), ask, (machine) => ({
      nid: machine.nid,
      name: machine.name,
      gatewaySn: gatewayOf(machine),
      iccid: `8988${String(Math.floor(chance(machine.nid, 'sim') * 1e15)).padStart(15, '0')}`,
      trafficValue: traffic(machine),
      dataPlan: PLAN,
    })),
})

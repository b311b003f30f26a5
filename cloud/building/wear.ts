import { chance, now } from '../core/clock'

export interface Fault {
  code: string
  /** "1" and "2" need a repair, "4" is a warning */
  level: string
  name: string
  cn?: string
  id?: string
  since?: number
}

const FAULTS = [
  {
    code: 'E1',
    level: '1',
    name: 'Communication between indoor and outdoor unit is interrupted',
    cn: '内外机通讯中断',
  },
  { code: 'E4', level: '2', name: 'Sensor of the outdoor temperature', cn: '室外温度传感器故障' },
  { code: 'P5', level: '4', name: 'Filter due for cleaning', cn: '滤网需要清洗' },
] as const

const HOUR = 3_600_000

/** A unit without one of its sensors runs on for three days; so many hours are left. */
export const standbyHours = ({ level, since }: Fault): number | undefined =>
  level === '2' && since ? Math.max(0, Math.ceil(72 - (now() - since) / HOUR)) || undefined : undefined
const SPELL = 12 * HOUR

/** What fails in one half day of a unit, and from when to when. */
function spell(nid: string, number: number): { from: number; to: number; fault: Fault } | undefined {
  if (chance(nid, number, 'fails') > 0.08) return undefined
  const start = (number - chance(nid, 'phase')) * SPELL
  const from = start + chance(nid, number, 'from') * 0.3 * SPELL
  const kind = FAULTS[Math.floor(chance(nid, number, 'kind') * FAULTS.length)]!
  return {
    from,
    to: start + (0.5 + chance(nid, number, 'to') * 0.5) * SPELL,
    fault: { ...kind, id: `f-${nid}-${number}`, since: from },
  }
}

/** Faults come and go by the clock alone. The answer is kept until the next one can begin or end. */
export function wornBy(nid: string, wear: 'never' | 'at times' | 'now'): () => Fault | undefined {
  if (wear === 'never') return () => undefined
  const born = now()
  const first = {
    from: born - (1 + chance(nid, 'first') * 20) * HOUR,
    to: born + (20 + chance(nid, 'last') * 60) * HOUR,
  }
  const kind = FAULTS[Math.floor(chance(nid, 'fault') * FAULTS.length)]!
  const early = wear === 'now' ? { ...kind, id: `f-${nid}-0`, since: first.from } : undefined
  let from = 0
  let to = 0
  let found: Fault | undefined
  return () => {
    const time = now()
    if (time >= from && time < to) return found
    if (early && time < first.to) {
      ;({ from, to } = first)
      return (found = early)
    }
    const phase = chance(nid, 'phase')
    const number = Math.floor(time / SPELL + phase)
    from = Math.max((number - phase) * SPELL, early ? first.to : 0)
    to = (number + 1 - phase) * SPELL
    found = undefined
    const fails = spell(nid, number)
    if (fails && time < fails.from) to = fails.from
    else if (fails && time >= fails.to) from = fails.to
    else if (fails) ({ from, to, fault: found } = fails)
    return found
  }
}

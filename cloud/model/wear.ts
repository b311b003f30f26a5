import { chance, now } from '../core/clock'

export interface FaultKind {
  code: string
  /** "1" and "2" need a repair, "4" is a warning */
  level: string
  name: string
  cn: string
  /** comes also to a machine that stands still */
  atRest?: boolean
}
export interface Fault extends FaultKind {
  /** `f-<nid>-<number>`: it names the unit too */
  id: string
  since: number
  /** when it clears by itself, if nobody mends it before */
  until: number
  /** when somebody last let the unit run on in spite of the fault; at first it does so by itself */
  ranOn?: number
}

const HOUR = 3_600_000
const SPELL = 12 * HOUR

/** A unit without one of its sensors can run on for three days. */
export const canRunOn = ({ level }: Fault) => level === '2'
/** How many hours of the three days are left; nothing once they are over. */
export const standbyHours = (fault: Fault): number | undefined =>
  canRunOn(fault) ? Math.max(0, Math.ceil(72 - (now() - (fault.ranOn ?? fault.since)) / HOUR)) || undefined : undefined

/** The unit of a fault that is told by its id alone. */
export const nidOfFault = (id: unknown) => /^f-(n\d+-[^-]+)-\d+$/.exec(String(id))?.[1] ?? ''

/** The faults of one machine. They follow from the clock alone, so past and future ones can be asked for as well. */
export class Wear {
  private readonly first?: Fault
  private readonly phase: number
  private readonly made = now()
  private readonly mended = new Map<string, number>()
  private readonly ranOn = new Map<string, number>()
  /** the last answer, and how long it holds */
  private from = 0
  private to = 0
  private found?: Fault

  constructor(
    private readonly nid: string,
    private readonly kinds: readonly FaultKind[],
    private readonly how: 'never' | 'at times' | 'now',
    /** the share of half days in which something fails */
    private readonly rate = 0.08,
    /** whether the machine was switched on at a moment; without it, it can fail at any time */
    private readonly wasOn: (time: number) => boolean = () => true,
  ) {
    this.phase = chance(nid, 'phase')
    const since = now() - (1 + chance(nid, 'first') * 20) * HOUR
    const until = now() + (20 + chance(nid, 'last') * 60) * HOUR
    if (how === 'now') this.first = this.fault(0, since, until)
  }

  private fault(number: number, since: number, until: number): Fault {
    const dice = number ? chance(this.nid, number, 'kind') : chance(this.nid, 'fault')
    const kind = this.kinds[Math.floor(dice * this.kinds.length)]!
    return { ...kind, id: `f-${this.nid}-${number}`, since, until }
  }

  /** What fails in one half day. */
  private spell(number: number): Fault | undefined {
    if (this.how === 'never' || chance(this.nid, number, 'fails') > this.rate) return undefined
    const start = (number - this.phase) * SPELL
    const since = start + chance(this.nid, number, 'from') * 0.3 * SPELL
    const until = start + (0.5 + chance(this.nid, number, 'to') * 0.5) * SPELL
    // at the moment when a building is made, only `first` can be a fault
    if (since <= this.made && until > this.made) return undefined
    const { first } = this
    if (first && since < first.until && until > first.since) return undefined
    const fault = this.fault(number, since, until)
    // whether the machine will be switched on then is not known yet, so a future fault counts
    return fault.atRest || since > now() || this.wasOn(since) ? fault : undefined
  }
  private readonly spellAt = (time: number) => Math.floor(time / SPELL + this.phase)

  /** The fault of this moment. */
  now(): Fault | undefined {
    if (this.how === 'never') return undefined
    const time = now()
    if (time < this.from || time >= this.to) {
      const number = this.spellAt(time)
      const next = this.first && time < this.first.until && time >= this.first.since ? this.first : this.spell(number)
      this.from = (number - this.phase) * SPELL
      this.to = this.from + SPELL
      this.found = undefined
      if (next && time < next.since) this.to = next.since
      else if (next && time >= next.until) this.from = next.until
      else if (next) [this.from, this.to, this.found] = [next.since, next.until, next]
      else if (this.first && time < this.first.since) this.to = Math.min(this.to, this.first.since)
    }
    return this.found && !this.mended.has(this.found.id) ? this.asItWent(this.found) : undefined
  }

  private readonly asItWent = (fault: Fault): Fault => ({
    ...fault,
    until: Math.min(fault.until, this.mended.get(fault.id) ?? Infinity),
    ranOn: this.ranOn.get(fault.id),
  })

  /** The faults that began in a span, the newest first. */
  between(from: number, to: number): Fault[] {
    if (this.how === 'never') return []
    const numbers = Array.from({ length: this.spellAt(to) - this.spellAt(from) + 1 }, (_, i) => this.spellAt(to) - i)
    return [this.first, ...numbers.map((number) => this.spell(number))]
      .flatMap((fault) => (fault && fault.since >= from && fault.since <= to ? [this.asItWent(fault)] : []))
      .sort((a, b) => b.since - a.since)
  }

  find(id: string): Fault | undefined {
    const number = Number(id.slice(id.lastIndexOf('-') + 1))
    const fault = number ? this.spell(number) : this.first
    return fault?.id === id && fault.since <= now() ? this.asItWent(fault) : undefined
  }

  mend(id: string, time: number) {
    if (!this.mended.has(id)) this.mended.set(id, time)
  }

  /** Lets the unit run on for another three days. */
  runOn(id: string, time: number) {
    this.ranOn.set(id, time)
  }
}

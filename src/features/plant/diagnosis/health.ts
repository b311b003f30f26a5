import type { HealthRow } from '@/api/calls/chiller'
import { t, type TextKey } from '@/locale'
import { score } from './diagnoses'

/** One figure of the cloud's diagnosis, or a word for it. */
export interface Item {
  title: string
  value: string
  look?: 'bad' | 'fair' | 'ok'
}

type Level = 'bad' | 'medium' | 'good'
const BANDS: readonly (readonly [level: Level, from: number, to: number, look: Item['look']])[] = [
  ['bad', 0, 20, 'bad'],
  ['medium', 20, 70, 'fair'],
  ['good', 70, 100, 'ok'],
]
/** The first band that holds a score; 20 is still bad, 70 still medium. */
export const bandOf = (value?: number | null) =>
  typeof value === 'number' ? BANDS.find(([, from, to]) => value >= from && value <= to) : undefined

export const PARTS = [
  { type: 'mainDevice', score: 'resfdd_chScore', perfection: 'resfdd_chPerfection' },
  { type: 'evaporator', score: 'resfdd_evapScore', perfection: 'resfdd_evapPerfection' },
  { type: 'condenser', score: 'resfdd_condScore', perfection: 'resfdd_condPerfection' },
  { type: 'compressor', score: 'resfdd_cmpScore', perfection: 'resfdd_cmpPerfection' },
] as const

/** Points that are taken off the health: none is best. */
const off = (title: TextKey, points?: number | null): Item => ({
  title: t(title),
  value: (Number(points) > 0 ? '-' : '') + score(points),
  look: typeof points !== 'number' ? undefined : points > 0 ? 'fair' : 'ok',
})

/** The health of a machine now, and what was taken off it. */
export const healthItems = ({ resfdd_healthScore, resfdd_healthDetail: detail }: HealthRow): Item[] => [
  { title: t('page.water.curHealthLevel'), value: score(resfdd_healthScore) },
  off('page.water.saveEnergyScore', detail?.ecoScore),
  off('page.water.safeScore', detail?.safeScore),
  off('page.water.funcScore', detail?.funcScore),
]

const ADVICE: Partial<Record<string, TextKey>> = {
  'mainDevice medium': 'page.water.faultDiagnosis.mainDevice.normal',
  medium: 'page.water.faultDiagnosis.normal',
  bad: 'page.water.faultDiagnosis.bad',
  'condenser bad': 'page.water.faultDiagnosis.condenser.bad',
  'compressor bad': 'page.water.faultDiagnosis.compressor.bad',
}

/** How well each part of a machine works, in a word, and what to do about it. */
export const partItems = (row: HealthRow) =>
  PARTS.map((part) => {
    const [level, , , look] = bandOf(row[part.score]) ?? []
    const advice = ADVICE[`${part.type} ${level}`] ?? ADVICE[level ?? '']
    return {
      ...part,
      title: t(`page.water.${part.type}`),
      value: level ? t(`page.water.${level}`) : '',
      look,
      advice: advice && t(advice),
    }
  })

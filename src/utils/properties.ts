import { t } from '@/locale'

type Texts = Readonly<Record<string, string | undefined>>
type Value = string | number | null

/** One measured or set value of a plant, as the cloud tells it. */
export interface DeviceProperty {
  title: Texts
  value?: Value
  unit?: string
  /** "enum": the value stands for a text */
  type?: string
  propertyEnums?: readonly { val: Value; desc: Texts }[]
  /** the user has chosen it for the group of `getCollectGroup` */
  isRealtimeCollect?: boolean
  group?: readonly { desc?: Texts; seqId?: number; grpSeqId?: number; val?: string | number }[] | null
}

export interface PropertyRow {
  title: Texts
  value?: Value
  content: Texts
  class: 'normal' | 'fault' | ''
  seqId: number
  isCollected: boolean
}

export interface PropertyGroup {
  groupName: Texts
  groupPropertys: PropertyRow[]
  groupOrder: number
}

const FAULT_GROUP = '101'

function contentOf({ type, value, unit, propertyEnums }: DeviceProperty): Texts {
  const named = type === 'enum' && propertyEnums?.find((one) => one.val === value)
  if (named) return named.desc
  const text = `${value || '-'}${unit ?? ''}`
  return { cn: text, en: text }
}

const rowOf = (property: DeviceProperty, seqId = 0, look: PropertyRow['class'] = ''): PropertyRow => ({
  title: property.title,
  value: property.value,
  content: contentOf(property),
  class: look,
  seqId,
  isCollected: !!property.isRealtimeCollect,
})

function lookOf({ group, value }: DeviceProperty): PropertyRow['class'] {
  if (!group?.some(({ val }) => String(val) === FAULT_GROUP)) return ''
  return String(value) === '1' ? 'fault' : String(value) === '0' ? 'normal' : ''
}

/** Sorts properties into their groups, both in the order of the cloud. A property of two groups stands in both. */
export function sortDataByGroup(list?: readonly DeviceProperty[] | null): PropertyGroup[] {
  const groups = new Map<string, PropertyGroup>()
  for (const property of list ?? []) {
    for (const { desc = {}, seqId, grpSeqId = 0 } of property.group ?? []) {
      const key = desc.en ?? ''
      if (key === 'NA') continue
      const rows = groups.get(key)?.groupPropertys ?? []
      rows.push(rowOf(property, seqId, lookOf(property)))
      groups.set(key, { groupName: desc, groupPropertys: rows, groupOrder: grpSeqId })
    }
  }
  for (const { groupPropertys } of groups.values()) groupPropertys.sort((a, b) => a.seqId - b.seqId)
  return [...groups.values()].sort((a, b) => a.groupOrder - b.groupOrder)
}

/** The properties that the user has chosen, as a group that is shown before the others. */
export const getCollectGroup = (list?: readonly DeviceProperty[] | null): PropertyGroup => {
  const name = t('page.water.selfCheckParams')
  return {
    groupName: { cn: name, en: name, i18n: name },
    groupPropertys: (list ?? []).map((one) => rowOf(one)),
    groupOrder: 0,
  }
}

import type { CardParam } from '@/api/calls/chiller'
import { pick } from '@/locale'
import { decimal, written } from '@/utils/figures'

type Texts = Parameters<typeof pick>[0]

/** Where a title is only a key, such as "unit_load", it is written as words. */
export function titleOf(texts: Texts): string {
  const text = pick(texts)
  if (!/^[a-z\d]+(_[a-z\d]+)*$/.test(text)) return text
  return text[0]!.toUpperCase() + text.slice(1).replaceAll('_', ' ')
}

/** The titles that a card parameter brings as JSON. */
export function textsOf({ desc }: Pick<CardParam, 'desc'>): Record<string, string | undefined> {
  try {
    const texts: unknown = JSON.parse(desc)
    return texts && typeof texts === 'object' ? (texts as Record<string, string>) : {}
  } catch {
    return {}
  }
}

/** A parameter by any of its names: machines of different age call the same thing differently. */
export const paramOf = (params: readonly CardParam[] | undefined, ...names: string[]) =>
  params?.find((param) => {
    const { en, cn } = textsOf(param)
    return names.some((name) => name === param.pointKey || name === en || cn?.includes(name))
  })

/** A figure that a machine tells as text, with its digits. */
export const figureText = (figure: string) => (Number(figure) >= 1000 ? written(Number(figure)) : decimal(figure))

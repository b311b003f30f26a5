import type { TaskCommand } from '@/api/calls/tasks'
import { locked, named } from '@/features/control/rows'
import type { Command, Section, Story } from '@/features/control/spec'
import { pick } from '@/locale'

/** The commands of a task in words: ordinary ones, locks and energy saving. */
export interface CommandRow {
  text: string
  glyph?: string
}
export interface CommandRows {
  basic: CommandRow[]
  lock: string[]
  eco: string[]
}

/** the cloud's word for the value of a command, if it has one */
export const wordOf = ({ propertyEnums, value }: Partial<TaskCommand> = {}) =>
  pick(propertyEnums?.find(({ val }) => val === value)?.desc)

const unknown = { section: 'normal', log: named } as const
const unknownLock = { section: 'lock', log: locked } as const

export const lineOf = (story: ReturnType<Story>): CommandRow[] => {
  const line = typeof story === 'string' ? { text: story } : story
  return line.text ? [line] : []
}

/** `rows` are the commands of the kind; any other is told by the cloud's own words, which know a lock by its name. */
export function commandRows(
  commands: readonly TaskCommand[],
  rows: Readonly<Record<string, Pick<Command, 'section' | 'log'>>> = {},
): CommandRows {
  const beside = Object.fromEntries(commands.map(({ name, value }) => [name, value]))
  const lines = commands.flatMap((command) => {
    const { name, value, title, unit = '' } = command
    const { section, log } = rows[name] ?? (/lock/i.test(name) ? unknownLock : unknown)
    const given = { value, word: wordOf(command), title: pick(title), unit, beside }
    return lineOf(log(given)).map((line) => ({ ...line, name, section }))
  })
  const of = (section: Section) => lines.filter((line) => line.section === section)
  const texts = (section: Section) => of(section).map(({ text }) => text)
  return {
    // the temperature comes first
    basic: of('normal')
      .sort((a, b) => Number(b.name === 'tempSetting') - Number(a.name === 'tempSetting'))
      .map(({ text, glyph }) => ({ text, glyph })),
    lock: texts('lock'),
    eco: texts('eco'),
  }
}

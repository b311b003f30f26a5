/*
 * Compares the commands that the local cloud accepts with those that the app can show, kind by
 * kind. Each kind's abilities are paired with its rows and spread into single values, which the
 * tests then put through chips, log lines and the barring of modes. The tests gather messages and
 * expect an empty list, so that a failure names every gap at once and the place to mend it.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import type { ControlItem } from '@/api/calls/control'
import { UNSET, type Command, type CommandSpec } from '@/features/control/spec'
import { lineOf } from '@/features/tasks/commandRows'
import { allTexts } from '@/locale'
import '../../cloud/main'
import { families, type Ability, type Building, type FamilyId, type Unit } from '../../cloud/model/machines'
import { sites } from '../../cloud/projects'
import { seed } from '../../cloud/seed'
import { commands as fanCoils } from './fengjipanguan/commands'
import { commands as heatPumps, rows as heatPumpRows } from './heatPump/commands'
import { commands as cars } from './lift/commands'
import { commands as indoorUnits } from './zef/commands'

/** Whoever adds a command is told here what it still lacks, and where that belongs. */

interface Kind {
  family: FamilyId
  /** the file with its `abilities`, in `cloud` */
  cloud: string
  /** the file with its rows, in `src/kinds` */
  app: string
  /**
   * `never` lets specs made for different types of units stand in one list; the price is that the
   * units passed in below must be cast.
   */
  spec: CommandSpec<never>
  /** the command that chooses its mode */
  mode: string
  /** rows for types of units that the local cloud does not have, and what pages command without a row */
  elsewhere?: readonly string[]
  /**
   * Where this is absent, the two tests about schedules are not even defined.
   */
  hasSchedules?: boolean
}
const KINDS: readonly Kind[] = [
  {
    family: 'indoor',
    cloud: 'building/indoor.ts',
    app: 'zef/rows.ts',
    spec: indoorUnits,
    mode: 'runMode',
    elsewhere: ['humanSensorNomanTimeNormal', 'nomanStopDelayTimeSettingNormal'],
    hasSchedules: true,
  },
  {
    family: 'AC_FCU',
    cloud: 'building/fanCoil.ts',
    app: 'fengjipanguan/commands.ts',
    spec: fanCoils,
    mode: 'runMode',
    elsewhere: ['hrv_lockMode'],
    hasSchedules: true,
  },
  {
    family: 'commercialHeatPump',
    cloud: 'building/heatPump.ts',
    app: 'heatPump/commands.ts',
    spec: { ...heatPumps.heatingUnit, commands: heatPumpRows },
    mode: 'modeSetting',
    // the page of one pump draws these two itself
    elsewhere: ['isOnMultiPumpHotWater', 'T5s'],
    hasSchedules: true,
  },
  { family: 'elevator', cloud: 'lift/cars.ts', app: 'lift/commands.ts', spec: cars, mode: 'acMode' },
]

/** What summaries of schedules leave out, and why. */
const WITHOUT_CHIP: Readonly<Record<string, string>> = {
  onOff: 'is told in words before the chips',
}
/** What the log leaves out, and why. */
const WITHOUT_LINE: Readonly<Record<string, string>> = {
  'isLockCoolingTempLower=1': 'the line of its limit says so',
  'isLockHeatingTempUpper=1': 'the line of its limit says so',
}

// Runs before the tests but after the bodies of `describe`, so nothing that those bodies work out
// may depend on the seed or the loaded texts.
beforeAll(async () => {
  seed('en')
  await allTexts()
})

/** each value of a command, or a figure of its scale, with the cloud's word for it */
const valuesOf = ({ labels, more }: Ability) => labels ?? [[String(more?.limit?.min ?? 20), ''] as const]

/**
 * Fills a building made for this call, with empty maps of its own, on the first site that holds
 * the family. It needs the sites, so it is called inside a test and not while tests are being
 * collected.
 */
function machinesOf(id: FamilyId): Unit[] {
  const site = [...sites.values()].find(({ holds }) => holds[id])!
  const building: Building = { site, main: id, since: 0, units: new Map(), groups: new Map(), systems: [] }
  families.get(id)!.fill(building, 60)
  return [...building.units.values()]
}

test('every kind that takes commands is in the list above', () => {
  // One ability that can be written is enough to make a kind take commands.
  const takes = [...families.values()].filter(({ abilities }) => Object.values(abilities).some((one) => !one.readOnly))
  // chillers need no rows: their pages and their log tell whatever the cloud lists
  const without = takes.filter(({ id }) => id !== 'chiller' && !KINDS.some(({ family }) => family === id))
  expect(without.map(({ id }) => `${id}: write its commands.ts in src/kinds, and name it here`)).toEqual([])
})

describe.each(KINDS)('commands of $family', ({ family: id, cloud, app, spec, mode, elsewhere = [], hasSchedules }) => {
  // Needed while the tests are collected, so the imports above must already have registered the
  // family; otherwise this line throws.
  const { abilities, held } = families.get(id)!
  // Names in `elsewhere` are dropped here and from the rows, so they are missed on neither side.
  const all = Object.entries(abilities).filter(([name, { readOnly }]) => !readOnly && !elsewhere.includes(name))
  const rows = Object.entries(spec.commands).filter(([name]) => !elsewhere.includes(name))
  // One entry for each value: labels 0 and 1 give two entries, a scale from 16 gives the single
  // value '16', and a scale without a lower limit gives '20'. A command without a row gives none,
  // since the first test below already reports it.
  const told = all.flatMap(([name, ability]) => {
    const row: Command<never> | undefined = spec.commands[name]
    return row ? valuesOf(ability).map(([value, word]) => ({ name, ability, row, value, word })) : []
  })

  // Looks both ways: rows that the cloud has no ability for, and abilities that the app has no row
  // for.
  test('are known to the app and to the local cloud', () => {
    expect([
      ...rows.flatMap(([name]) =>
        name in abilities
          ? []
          : `${name}: the local cloud does not know it: add it to the \`abilities\` in cloud/${cloud}`,
      ),
      ...all.flatMap(([name]) =>
        name in spec.commands ? [] : `${name}: the app has no row for it: add one in src/kinds/${app}`,
      ),
    ]).toEqual([])
  })

  if (hasSchedules)
    test('are shown by the schedules that store them', () => {
      // The value '0' needs no chip, and of the rest only rows of the section 'normal' must have
      // one.
      const stored = told.filter(({ name, value }) => value !== '0' && !(name in WITHOUT_CHIP))
      expect(
        stored.flatMap(({ name, row, value }) =>
          row.section !== 'normal' || row.chip(value)?.text
            ? []
            : `${name}=${value}: schedules do not show it: let its \`chip\` in src/kinds/${app} give a text and a glyph`,
        ),
      ).toEqual([])
    })

  test('are told by the log', () => {
    // WITHOUT_LINE goes by name and value, so 'isLockCoolingTempLower=1' is excused while the same
    // command with '0' must still give a line.
    expect(
      told.flatMap(({ name, ability: { title, more }, row, value, word }) => {
        // `beside` holds this command alone, so a row must find words even when no other command
        // came with it.
        const given = { value, word, title: title[0], unit: more?.unit ?? '', beside: { [name]: value } }
        return `${name}=${value}` in WITHOUT_LINE || lineOf(row.log(given)).length
          ? []
          : `${name}=${value}: the log does not tell it: let its \`log\` in src/kinds/${app} give a text`
      }),
    ).toEqual([])
  })

  if (hasSchedules)
    test('can be set by schedules that leave the mode alone, in which their units will then be', () => {
      // With the mode UNSET the schedule does not say in which mode its units will be, so no
      // command may be ruled out beforehand.
      expect(spec.barred!({ [mode]: UNSET }, 'schedule', [{ nid: 'n1' } as never])).toEqual([])
    })

  test('are not offered in modes in which they are refused', () => {
    const machines = machinesOf(id)
    const offered = valuesOf(abilities[mode]!).flatMap(([value]) => {
      // The mode is given in both shapes, as `runMode.value` and as `modeSetting`, so that one
      // unit serves every kind.
      const units = [{ runMode: { value }, modeSetting: value } as never]
      // A mode can be chosen in the command itself or be the one the units are in already; the two
      // calls stand for these cases.
      const barred = [spec.barred!({ [mode]: value }, 'single', units), spec.barred!({ [mode]: UNSET }, 'batch', units)]
      // A command drops out only if both calls bar it: with the answers [a] and [a, b], b is still
      // tested. Scales are left out, as they have no labels.
      const open = told.filter(({ name, ability }) => ability.labels && !barred.every((names) => names.includes(name)))
      // Must come before `isRefused`, which hands these machines to `held`; each round overwrites
      // the mode of the one before.
      for (const { settings } of machines) settings[mode] = value
      // One machine that refuses is enough, but only a refusal because of the mode counts. A
      // family without `held` refuses nothing here.
      const isRefused = (one: ControlItem) => machines.some((unit) => held?.(unit, [one])?.because === 'mode')
      return open.flatMap((one) =>
        isRefused(one)
          ? `${one.name}=${one.value}: is refused in the mode ${value}: name it in \`barred\` of src/kinds/${app.split('/')[0]}/commands.ts`
          : [],
      )
    })
    expect(offered).toEqual([])
  })
})

import { expect, test } from 'vitest'
import type { Commands } from '@/features/control/spec'
import '../../cloud/main'
import { families, type FamilyId } from '../../cloud/model/machines'
import { commands as fanCoils } from './fengjipanguan/commands'
import { commands as cars } from './lift/commands'
import { commands as indoorUnits } from './zef/commands'

test.each<[FamilyId, Commands, elsewhere?: readonly string[]]>([
  ['AC_FCU', fanCoils.commands],
  ['elevator', cars.commands],
  // these three are for types of indoor units that the local cloud does not have
  ['indoor', indoorUnits.commands, ['hrv_lockMode', 'humanSensorNomanTimeNormal', 'nomanStopDelayTimeSettingNormal']],
])('%s: the app shows what the local cloud can be told, and the other way round', (id, rows, elsewhere = []) => {
  expect(Object.keys(families.get(id)!.abilities).sort()).toEqual(
    Object.keys(rows)
      .filter((name) => !elsewhere.includes(name))
      .sort(),
  )
})

/*
 * Drafts the schedules that a building starts with from the units it has. Units are picked by
 * type, and slices of the rooms stand for offices and halls. Each draft leaves out commands
 * without units, and drafts left without commands are dropped at the end, so a small building
 * simply gets fewer schedules. Nothing is stored here, and the command ids stay empty.
 */
import type { Words, Building, Settings, Unit } from '../model/machines'
import { isHeatPump } from '../building/heatPump'
import { named } from '../building/units'
import { dayText } from '../core/clock'
import { typeOf, type DeviceType, type Draft } from './schedule'

type Plan = readonly [runTime: string, units: readonly Unit[], settings: Settings]

/**
 * Makes labels such as `13:00 | ON | 24℃`; without a temperature the last part is missing.
 */
const order = (runTime: string, { onOff, tempSetting }: Settings) =>
  [runTime, onOff === '1' ? 'ON' : 'OFF', ...(tempSetting ? [`${tempSetting}℃`] : [])].join(' | ')

/** The schedules that a new building has; they began on `start`. */
export function firstSchedules({ site, units }: Building, start: string): Draft[] {
  // Heat pumps count only when they are managed; other units need only the right type.
  const all = (...types: DeviceType[]) =>
    [...units.values()].filter((unit) => types.includes(typeOf(unit)) && (!isHeatPump(unit) || unit.managed))
  // `more` is spread last, so it can replace any value set here, dates included.
  const draft = (
    words: Words,
    repeatMode: number,
    days: string,
    plans: readonly Plan[],
    more?: Partial<Draft>,
  ): Draft => ({
    name: named(site, words),
    startDate: start,
    endDate: `${Number(start.slice(0, 4)) + 1}-12-31`,
    alwaysEnable: false,
    excludeDate: '',
    repeatMode,
    scheduleRule: `0 0 0 ? * ${days}`,
    ignoreHoliday: false,
    on: true,
    scheduleType: 'NORMAL',
    commands: plans
      .filter(([, chosen]) => chosen.length)
      .map(([runTime, chosen, settings]) => ({
        id: '',
        on: true,
        runTime,
        orderName: order(runTime, settings),
        propertyList: Object.entries(settings).map(([key, value]) => ({ name: key, value })),
        deviceType: typeOf(chosen[0]!),
        nids: chosen.map(({ nid }) => nid),
      })),
    ...more,
  })

  const off = { onOff: '0' }
  const cool = { onOff: '1', runMode: '2', tempSetting: '24' }
  const rooms = all('indoor', 'AC_FCU')
  // With 100 rooms this is 40, with 60 it is 30, so small buildings use their second half.
  const from = rooms.length > 80 ? 40 : Math.floor(rooms.length / 2)
  const heating = all('heatingUnit')
  const water = all('heatingWaterUnit')
  const warm = { onOff: '1', modeSetting: '4', tempSetting: '55', waterLevelSetting: '4' }
  const offices = rooms.slice(from, from + 40)
  // Begins two rooms after the 40 offices, so no room is in both. Halls exist from 83 rooms on;
  // with fewer the slice is empty and the trade fair drops out.
  const halls = rooms.slice(from + 42, from + 48)
  // The trade fair ends four days after `start`, which makes five days as both ends count.
  const drafts: Draft[] = [
    draft(['Working hours', '工作时间'], 2, '1,2,3,4,5', [
      ['07:30', offices, { onOff: '1' }],
      ['19:00', offices, off],
    ]),
    draft(['Summer afternoons', '夏季午后'], 0, '1,3,5', [['13:00', offices, cool]], {
      startDate: `${start.slice(0, 4)}-06-01`,
      endDate: `${start.slice(0, 4)}-08-31`,
      alwaysEnable: true,
      ignoreHoliday: true,
    }),
    draft(['Trade fair', '展会'], 1, '1,2,3,4,5,6,7', [['08:00', halls, cool]], {
      endDate: dayText(Date.parse(start) + 4 * 86_400_000, 0),
      scheduleType: 'SPECIAL',
    }),
    draft(['Heating by day', '日间采暖'], 1, '1,2,3,4,5,6,7', [
      ['05:30', heating, { onOff: '1', modeSetting: '3', tempSetting: '45' }],
      ['22:30', heating, { onOff: '1', modeSetting: '3', tempSetting: '35' }],
    ]),
    draft(['Hot water for weekends', '周末热水'], 3, '6,7', [['04:30', water, warm]]),
  ]
  // Each command here keeps its own device type, so one schedule can serve rooms and hot water.
  if (rooms.length && water.length)
    drafts.push(
      draft(
        ['Conference days', '会议日'],
        0,
        '2,4',
        [
          ['08:15', halls, cool],
          ['06:00', water, warm],
        ],
        { scheduleType: 'SPECIAL' },
      ),
    )
  if (site.origin === 4)
    drafts.push(draft(['Weekend setback', '周末节能'], 3, '6,7', [['20:00', halls, off]], { origin: 4 }))
  return drafts.filter(({ commands }) => commands.length)
}

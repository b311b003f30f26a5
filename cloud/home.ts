/*
 * Answers what the home screen asks for: the projects opened last, the project list with its
 * statuses, the weather, the statistics of locks and devices, and the guides and cards somebody
 * has seen. The projects opened last are kept on the person, everything else seen in a map beside
 * it. The reminder about mode locks spans two calls: notifyChangeSeasonToUnClock stores the name
 * of the season that somebody dismissed, and postLockRunStatistic compares it with the current
 * one. Both get that name from seasonOf, so they must keep using it alike.
 */
import type { StatusCount, Weather } from '../src/api/calls/home'
import { counts, matching } from './building/filter'
import { buildingOf } from './building/units'
import type { Site } from './model/machines'
import { dayText, now } from './core/clock'
import { keptIn } from './core/keep'
import { paged, refuse, say, serve, serveAlike, serveOpen, type Call } from './core/serve'
import { heatPumpCounts } from './heatPump/query'
import type { Person } from './people'
import { buildingFor, has, needs, projectRow, siteByCode, siteOf, visible } from './projects'
import { weatherOf } from './weather'

const DAY = 86_400_000

interface Seen {
  /** their codes */
  guides: Set<string>
  /** the statistic card that was shown last, by project */
  cards: Map<string, number>
  /** the season of which they want to hear no more, by project */
  seasons: Map<string, string>
}
/**
 * Held weakly by the Person object itself: a new object for the same person starts with nothing
 * seen.
 */
const seen = new WeakMap<Person, Seen>()
/** What somebody has been shown, and need not be shown again. */
const seenBy = ({ person }: Call): Seen =>
  keptIn(seen, person, () => ({
    guides: new Set(person.versed ? ['app-quick_control'] : []),
    cards: new Map(),
    seasons: new Map(),
  }))

/** The months in which the weather turns, and the mode lock that then keeps units from following it. */
const SEASONS = [
  { months: ['03', '04'], seasonType: 'heatingChangeToCooling', locked: '2' },
  { months: ['10', '11'], seasonType: 'coolingChangeToHeating', locked: '1' },
] as const
/**
 * Goes by the date at the site, not on the server. The year is part of the name, so "2027
 * heatingChangeToCooling" dismissed in April 2027 no longer matches in March 2028. Outside the
 * four months there is no season.
 */
function seasonOf(site: Site) {
  const [year, month] = dayText(now(), site.zone).split('-')
  const season = SEASONS.find(({ months }) => (months as readonly string[]).includes(month!))
  return season && { ...season, name: `${year} ${season.seasonType}` }
}

/**
 * Each company has its own entries, one for 'last' and one for each kind of project. The readers
 * below take the word after the first space as the kind, so a tenant id must not contain a space.
 */
const key = (call: Call, mode: string) => `${call.person.currentTenantId} ${mode}`
/**
 * A list in one string: "1,,2" gives two types, and a missing filter gives none, which
 * getProjectList takes as no restriction.
 */
const typesOf = (filter: unknown) =>
  String(filter ?? '')
    .split(',')
    .filter(Boolean)

serve({
  getAllLastProject(_ask, call) {
    const id = call.person.lastProjects.get(key(call, 'last'))
    // Searched among the visible projects, so one that the person can no longer see counts as gone
    // too.
    const site = visible(call).find((one) => one.id === id)
    if (site) return { id: site.id, projectType: site.projectType }
    // the project is gone, its kind is remembered
    return id
      ? { id, projectType: [...call.person.lastProjects.keys()].find((one) => !one.endsWith(' last'))?.split(' ')[1] }
      : null
  },
  getLastProject({ mode = 'vrf' }, call) {
    const { lastProjects } = call.person
    // Only 'vrf' falls back on the project opened last, whatever its kind. Another mode without an
    // entry of its own ends in null.
    const id = lastProjects.get(key(call, mode)) ?? lastProjects.get(key(call, mode === 'vrf' ? 'last' : mode))
    if (!id) return null
    const site = visible(call).find((one) => one.id === id)
    // The kind comes from the project itself, or, once that is gone, from the key under which its
    // id was saved. After the fallback to 'last' it can differ from the mode that was asked for.
    const type =
      site?.projectType ??
      [...lastProjects].find(([name, one]) => one === id && !name.endsWith(' last'))?.[0].split(' ')[1]
    return { projectId: id, mode: type === undefined ? undefined : String(type) }
  },
  saveLastProject({ projectId, mode }, call) {
    const site = siteOf(call, projectId)
    // Saved under up to three keys, so that either call finds it later. The set drops a mode that
    // equals the project's own kind, and a missing mode is skipped.
    for (const name of new Set(['last', mode, String(site.projectType)]))
      if (name) call.person.lastProjects.set(key(call, name), site.id)
    return true
  },
  queryProjectById({ projectId }, call) {
    const site = visible(call).find((one) => one.id === String(projectId))
    return site ? projectRow(call, site) : null
  },
  getProjectList(ask, call) {
    const types = typesOf(ask.projectType)
    const name = String(ask.name ?? '').toLowerCase()
    // The text may stand anywhere in the name or the code, in capitals or not.
    const rows = visible(call).filter(
      (site) =>
        (!types.length || types.includes(String(site.projectType))) &&
        (!name || site.name.toLowerCase().includes(name) || site.code.toLowerCase().includes(name)),
    )
    return paged(rows, ask, (site) => {
      const building = buildingFor(call, site.id)
      // an integrated project has both
      const units = matching(building, { deviceType: [building.main, 'commercialHeatPump'] })
      return { ...projectRow(call, site), deviceRunStatisticDTO: { deviceStatus: counts(units).deviceStatus } }
    })
  },
  // an empty building has nothing that could be metered
  postIsV4ProjectWithAmmeter: ({ projectId }, call) => ({
    isV4Project: true,
    existAmmeter: buildingOf(siteOf(call, projectId)).units.size > 0,
  }),
  getWeatherDetail({ areaId }, call) {
    // An area that belongs to none of the visible projects gets the weather under the default
    // name.
    const { areaName = 'Nordhafen' } = visible(call).find((site) => site.areaId === areaId) ?? {}
    const city = areaName === 'Nordhafen' ? '北港' : areaName
    const days = [0, 1, 2].map((offset) => {
      const { low, high } = weatherOf(now() + offset * DAY)
      return { nightLowTemperature: low, dayHighTemperature: high }
    })
    // Derived from today's low: a night of 6 shows 10 as the current temperature.
    const observe = { temperature: days[0]!.nightLowTemperature + 4, wetness: 58 }
    // The answer is a string of JSON, not an object, so the caller has to parse it.
    return JSON.stringify({
      data: { location: { city, cityEn: areaName === '杭州' ? 'Hangzhou' : areaName }, observe, days },
    } satisfies Weather)
  },
  postLockRunStatistic({ projectId }, call) {
    const site = siteOf(call, projectId)
    const units = matching(buildingFor(call, projectId), {})
    const lockedTo = (mode: string) => units.filter(({ settings }) => settings.lockMode === mode).length
    const season = seasonOf(site)
    // Whatever differs from '0' counts as locked, an absent setting included, so units need a
    // value for each of these names. For lockMode this takes both directions together, while
    // lockedTo tells them apart.
    const many = (name: string) => units.filter(({ settings }) => settings[name] !== '0').length
    const found = {
      lockOn: many('lockOn'),
      lockOff: many('lockOff'),
      lockCoolingTempLower: many('isLockCoolingTempLower'),
      lockHeatingTempUpper: many('isLockHeatingTempUpper'),
      lockMode: many('lockMode'),
      lockFanSpeed: many('lockFanSpeed'),
      lockRemoteController: many('lockRemoteController'),
      lockLineController: many('lockLineController'),
    }
    // The reminder needs all four: a month of change, at least one unit locked to the mode that is
    // ending, a season not yet dismissed by this person, and the right to change locks. In April
    // that means a lockMode of '2', so units locked to '1' alone raise none.
    return {
      isLock: Object.values(found).some(Boolean),
      ...found,
      seasonType: season?.seasonType,
      lockModeForCooling: lockedTo('1'),
      lockModeForHeating: lockedTo('2'),
      // who may not change a lock need not hear of it
      executionMetadataNotifyToUnLockMode:
        !!season &&
        lockedTo(season.locked) > 0 &&
        seenBy(call).seasons.get(site.id) !== season.name &&
        has(call, 'setLocks', site),
    }
  },
  postContractRealtimeContractStatistic(ask, call) {
    // staticsType and type are taken out just so that they pass the check below; they change
    // nothing in the result.
    const { projectId, deviceTypes, staticsType: _kind, type: _type, ...filter } = ask
    // Has to come before the check for unknown filters, because heatPumpsIn takes many more and
    // checks them itself. Flattening lets deviceTypes be one name or a list.
    if ([deviceTypes].flat().includes('commercialHeatPump')) return heatPumpCounts(ask, call)
    const [narrowed] = Object.keys(filter)
    if (narrowed) refuse(`Unknown filter: ${narrowed}`)
    const { total, deviceStatus } = counts(matching(buildingFor(call, projectId), { deviceType: deviceTypes }))
    return { realtimeStatusTotal: total, deviceStatus: deviceStatus satisfies StatusCount[] }
  },
  notifyChangeSeasonToUnClock({ notify, projectId }, call) {
    const site = siteOf(call, projectId)
    // The same right that the reminder asks for, so whoever is reminded can also end it.
    needs(call, 'setLocks', site)
    const { seasons } = seenBy(call)
    // Only true brings the reminder back; any other value dismisses the current season. Outside a
    // season there is none to name, and what is stored then matches no later one.
    if (String(notify) === 'true') seasons.delete(site.id)
    else seasons.set(site.id, seasonOf(site)?.name ?? '')
    return true
  },

  // Somebody who is versed starts with the guide to quick control already seen.
  hasGuidance: ({ guidanceCode }, call) => seenBy(call).guides.has(guidanceCode),
  addGuidance({ guidanceCode }, call) {
    if (!guidanceCode) refuse(say(call, 'No guide is named', '缺少引导编码'))
    seenBy(call).guides.add(guidanceCode)
    return true
  },
  saveDeviceStatisticCardLastView({ projectId, cardType }, call) {
    // A cardType that is no number is stored as 0.
    seenBy(call).cards.set(siteOf(call, projectId).id, Number(cardType) || 0)
    return true
  },
  // True while no card is stored or the last one was 0: after cardType '2' the answer is false,
  // after '0' it is true again.
  getIsDeviceRunStatisticLastView: ({ projectId }, call) => !seenBy(call).cards.get(siteOf(call, projectId).id),
  allV4Device: ({ projectCode }, call) => !!siteByCode(call, projectCode),
})
serveAlike({ associatedGroup: 'associatedExistedGroup' })

// The question is not read: the answer is one fixed sentence, in the language that say picks for
// the call.
serveOpen({
  postChatMessage: (_ask, call) => ({
    answer: say(call, 'The assistant of the maker answers here.', '此处由厂家助手回答。'),
  }),
})

import type { QuickControl, StatusCount, Weather } from '../src/api/calls/home'
import { command } from './building/commands'
import { dayEnergy } from './building/energy'
import { counts, matching } from './building/filter'
import { buildingOf } from './building/units'
import { chance, dayText, now } from './core/clock'
import { paged, refuse, serve, type Call } from './core/serve'
import { buildingFor, projectRow, siteOf, visible, type Site } from './projects'

const say = (call: Call, en: string, cn: string) => (call.language === 'cn' ? cn : en)

const DAY = 86_400_000

const shortcuts = new Map<string, QuickControl[]>()
const shortcutsOf = (site: Site): QuickControl[] => {
  const known = shortcuts.get(site.id)
  if (known) return known
  const first = Number(site.id) * 10
  const made: QuickControl[] = (
    [
      ['设备全开', '开关机', '1'],
      ['设备全关', '开关机', '0'],
    ] as const
  ).map(([name, icon, value], i) => ({
    id: first + i,
    projectId: site.id,
    name,
    icon: `icon-${icon}`,
    onOff: 'ON',
    isAll: 1,
    origin: 1,
    context: JSON.stringify([{ name: 'onOff', value }]),
  }))
  const nids = [...buildingOf(site).units.keys()]
  if (nids.length)
    made.push({
      id: first + 2,
      projectId: site.id,
      name: 'Lunch break',
      icon: 'icon-节能',
      onOff: 'ON',
      isAll: 0,
      origin: 2,
      deviceNids: nids.slice(0, 12),
      summary: 'Cool | Set temperature 26℃',
      context: JSON.stringify([
        { name: 'onOff', value: '1' },
        { name: 'runMode', value: '2' },
        { name: 'tempSetting', value: '26' },
      ]),
    })
  shortcuts.set(site.id, made)
  return made
}

const key = (call: Call, mode: string) => `${call.person.currentTenantId} ${mode}`
const typesOf = (filter: unknown) =>
  String(filter ?? '')
    .split(',')
    .filter(Boolean)

serve({
  getAllLastProject(_ask, call) {
    const id = call.person.lastProjects.get(key(call, 'last'))
    const site = visible(call).find((one) => one.id === id)
    if (site) return { id: site.id, projectType: site.projectType }
    // the project is gone, its kind is remembered
    return id
      ? { id, projectType: [...call.person.lastProjects.keys()].find((one) => !one.endsWith(' last'))?.split(' ')[1] }
      : null
  },
  getLastProject({ mode = 'vrf' }, call) {
    const { lastProjects } = call.person
    const id = lastProjects.get(key(call, mode)) ?? lastProjects.get(key(call, mode === 'vrf' ? 'last' : mode))
    if (!id) return null
    const site = visible(call).find((one) => one.id === id)
    const type =
      site?.projectType ??
      [...lastProjects].find(([name, one]) => one === id && !name.endsWith(' last'))?.[0].split(' ')[1]
    return { projectId: id, mode: type === undefined ? undefined : String(type) }
  },
  saveLastProject({ projectId, mode }, call) {
    const site = siteOf(call, projectId)
    for (const name of new Set(['last', mode, String(site.projectType)]))
      if (name) call.person.lastProjects.set(key(call, name), site.id)
    return true
  },
  queryProjectById({ projectId }, call) {
    const site = visible(call).find((one) => one.id === String(projectId))
    return site ? projectRow(site) : null
  },
  getProjectList(ask, call) {
    const types = typesOf(ask.projectType)
    const name = String(ask.name ?? '').toLowerCase()
    const rows = visible(call).filter(
      (site) =>
        (!types.length || types.includes(String(site.projectType))) &&
        (!name || site.name.toLowerCase().includes(name) || site.code.toLowerCase().includes(name)),
    )
    return paged(rows, ask, (site) => ({
      ...projectRow(site),
      deviceRunStatisticDTO: { deviceStatus: counts(matching(buildingFor(call, site.id), {})).deviceStatus },
    }))
  },
  postIsV4ProjectWithAmmeter: ({ projectId }, call) => (
    siteOf(call, projectId),
    { isV4Project: true, existAmmeter: true }
  ),
  getWeatherDetail() {
    const days = [0, 1, 2].map((offset) => {
      const low = Math.round(2 + chance(dayText(now() + offset * DAY, 0), 'low') * 12)
      return { nightLowTemperature: low, dayHighTemperature: low + 7 }
    })
    const observe = { temperature: days[0]!.nightLowTemperature + 4, wetness: 58 }
    return JSON.stringify({
      data: { location: { city: '北港', cityEn: 'Nordhafen' }, observe, days },
    } satisfies Weather)
  },
  postLockRunStatistic({ projectId }, call) {
    const units = matching(buildingFor(call, projectId), {})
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
    return { isLock: Object.values(found).some(Boolean), ...found, executionMetadataNotifyToUnLockMode: false }
  },
  getEnergyYesterdayStatistic({ projectId }, call) {
    const site = siteOf(call, projectId)
    if (!buildingOf(site).units.size) return {}
    const yesterday = dayEnergy(site, now() - DAY)
    const before = dayEnergy(site, now() - 2 * DAY)
    const day = Number(dayText(now(), site.zone).slice(8))
    let month = 0
    for (let i = 1; i < day; i++) month += dayEnergy(site, now() - i * DAY)
    return {
      yesterdayEnergyTotal: yesterday,
      currentMonthEnergyTotal: month,
      compareToThePreviousDayPercent: Math.round((Math.abs(yesterday - before) / before) * 1000) / 10,
      isUp: yesterday > before,
    }
  },
  postQuickControlList: ({ projectId, onOff }, call) =>
    shortcutsOf(siteOf(call, projectId)).filter((one) => !onOff || one.onOff === onOff),
  postQuickControlAction({ quickControlId }, call) {
    for (const site of visible(call)) {
      if (!String(quickControlId).startsWith(site.id)) continue
      const shortcut = shortcutsOf(site).find(({ id }) => id === Number(quickControlId))
      if (!shortcut) continue
      const building = buildingFor(call, site.id)
      const chosen = shortcut.isAll
        ? matching(building, {})
        : (shortcut.deviceNids ?? []).flatMap((nid) => building.units.get(nid) ?? [])
      if (!chosen.length) refuse(say(call, 'This project has no units', '该项目没有设备'))
      return command(site.id, 2, chosen, JSON.parse(shortcut.context ?? '[]'), shortcut.name).id
    }
    return refuse(say(call, 'There is no such shortcut', '快捷控制不存在'), 404)
  },
  postContractRealtimeContractStatistic({ projectId, deviceTypes }, call) {
    const { total, deviceStatus } = counts(matching(buildingFor(call, projectId), { deviceType: deviceTypes }))
    return { realtimeStatusTotal: total, deviceStatus: deviceStatus satisfies StatusCount[] }
  },
  notifyChangeSeasonToUnClock: ({ projectId }, call) => !!siteOf(call, projectId),
  getAfterSaleServiceHelperStatus: () => ({ status: 1, needRemind: false }),
  setRemindStatus: () => true,
  getHolidayList: () => [],
})

import type { ReportType } from '../../src/api/calls/energy'
import type { SystemMessage } from '../../src/api/calls/faults'
import type { FamilyId, Words, Building } from '../model/machines'
import { isWarning, readBy } from '../building/faults'
import { buildingOf } from '../building/units'
import type { FaultKind } from '../model/wear'
import { dayText, localText, now } from '../core/clock'
import { keptIn } from '../core/keep'
import { reportLink } from '../core/pdf'
import { listIn, paged, refuse, say, serve, type Call } from '../core/serve'
import { numberOf } from '../energy/days'
import { isWritten, periodsOf } from '../energy/reports'
import { helperOf } from '../helper'
import type { Person } from '../people'
import { buildingFor, manages, siteOf } from '../projects'
import { unitsOf } from '../schedules/schedule'
import { timetableOf } from '../schedules/timetable'
import { forHeatPumps } from '../schedules/records'

/**
 * Something that the cloud tells the people of a project. Messages are worked out anew from the building for each call.
 */
interface Message {
  id: string
  at: number
  type: SystemMessage['type']
  sort: FamilyId
  title: Words
  content: Words
  /** a further text, with links */
  more?: Words
  /** the id of the report that it links to */
  link?: string
}

const HOUR = 3_600_000
const DAY = 24 * HOUR
/** days for which a message is listed */
const KEPT = 62
/** messages that were older than this at the first call about a building count as read */
const NEWS = 14 * DAY
/** the web page that shows a report */
const VIEWER = '/static-apps/vom-pdf-viewer/h5#/?url='
const HOTLINE = process.env.HOTLINE || '400-000-0000'

/**
 * By the end of the week that they are about. Each set of units has tips of its own: people who reach only some are
 * told of these alone.
 */
const tips = new WeakMap<Building['units'], Map<number, Message[]>>()

/** The warnings of one week, such as a filter due for cleaning: one message for each sort. */
function tipsOf({ site, units }: Building, until: number): Message[] {
  const known = keptIn(tips, units, () => new Map<number, Message[]>())
  const kept = known.get(until)
  if (kept) return kept
  const asked = new Map<string, { kind: FaultKind; sort: FamilyId; names: Set<string> }>()
  for (const { family, wear, name } of units.values()) {
    if (!family.faults.some(isWarning)) continue
    for (const kind of wear.between(until - 7 * DAY, until - 1)) {
      if (!isWarning(kind)) continue
      const found = asked.get(kind.code) ?? { kind, sort: family.id, names: new Set() }
      asked.set(kind.code, found)
      found.names.add(name)
    }
  }
  const week = dayText(until - 7 * DAY, site.zone)
  const made = [...asked.values()].map(({ kind: { code, name, cn }, sort, names }): Message => {
    const [first] = names
    const others = names.size - 1
    const link = `https://help.velacor.example/tips/${code.toLowerCase()}`
    return {
      id: `m-${site.id}-tip-${week}-${code}`,
      at: until + 8 * HOUR,
      type: 'device_advent_tips',
      sort,
      title: [name, cn],
      content: [
        `${first}${others ? ` and ${others} more` : ''} in the week from ${week}. Call ${HOTLINE} to have somebody look after it.`,
        `${week}起一周内涉及${first}${others ? `等${names.size}台设备` : ''}，可致电${HOTLINE}预约服务。`,
      ],
      more: [`What you can do yourself: ${link}`, `自助处理方法：${link}`],
    }
  })
  known.set(until, made)
  return made
}

const REPORTS: Partial<Record<ReportType, SystemMessage['type']>> = {
  energy_saving_monthly_report: 'notify_monthReport',
  air_conditioning_semi_annual_report: 'notify_semiAnnualReport',
}

/** One message for each written report, dated to the day from which the report was offered. */
function reports(building: Building): Message[] {
  const { site } = building
  const years = new Set([now() - KEPT * DAY, now()].map((time) => dayText(time, site.zone).slice(0, 4)))
  return [...years]
    .flatMap((year) => periodsOf(building, numberOf(`${year}-01-01`)))
    .flatMap((period): Message[] => {
      const type = REPORTS[period.type]
      if (!type || !isWritten(building, period)) return []
      const [from, to] = [period.first, period.last].map((day) => dayText(day * DAY, 0).slice(0, 7))
      const months = from === to ? from : `${from} ~ ${to}`
      return [
        {
          id: `m-${site.id}-report-${period.id}`,
          at: period.from * DAY + (8 - site.zone) * HOUR,
          type,
          sort: 'indoor',
          title: [`Energy report ${months}`, `${months} 能源报告`],
          content: ['Energy, running times and what can be saved.', '能耗、运行时长与节能建议。'],
          link: period.id,
        },
      ]
    })
}

/** A message one week before a schedule ends, for everybody who reaches one of its devices. */
const endings = (building: Building): Message[] =>
  timetableOf(building)
    .list.filter(
      ({ on, alwaysEnable, commands }) => on && !alwaysEnable && commands.some((one) => unitsOf(one, building).length),
    )
    .map((schedule) => ({
      id: `m-${building.site.id}-schedule-${schedule.id}`,
      at: Date.parse(`${schedule.endDate}T09:00Z`) - building.site.zone * HOUR - 7 * DAY,
      type: 'schedule_tips',
      sort: forHeatPumps(schedule) ? 'commercialHeatPump' : building.main,
      title: [`The schedule "${schedule.name}" ends soon`, `日程“${schedule.name}”即将到期`],
      content: [
        `It runs for the last time on ${schedule.endDate}. Give it a later end if you still need it.`,
        `该日程将于${schedule.endDate}结束，如需继续使用请延长有效期。`,
      ],
    }))

/** A monthly reminder while the after-sale helper is off. */
function reminder({ site, main }: Building): Message[] {
  if (helperOf(site.id).on) return []
  const month = dayText(now(), site.zone).slice(0, 7)
  return [
    {
      id: `m-${site.id}-helper-${month}`,
      at: Date.parse(`${month}-01T09:00Z`) - site.zone * HOUR,
      type: 'notify_after_sale_helper',
      sort: main,
      title: ['The after-sale helper is off', '售后助手未开启'],
      content: [
        'While it is on, an engineer calls you when something fails.',
        '开启后，设备发生故障时工程师将主动与您联系。',
      ],
    },
  ]
}

const gone = new WeakMap<Person, Set<string>>()

/** The messages of a project that the caller has not deleted, the newest first. */
function messagesFor(call: Call, projectId: unknown, sysType?: string): Message[] {
  const building = buildingFor(call, projectId)
  const { zone } = building.site
  const today = Math.floor((now() + zone * HOUR) / DAY) // days since 1970 began, on a Thursday
  const mondays = Array.from({ length: KEPT }, (_, ago) => today - ago).filter((day) => day % 7 === 4)
  const told = [
    ...mondays.flatMap((day) => tipsOf(building, day * DAY - zone * HOUR)),
    ...(building.site.holds.indoor ? reports(buildingOf(building.site)) : []),
    ...endings(building),
    ...(manages(call.person, building.site) ? reminder(building) : []),
  ]
  const sort = sysType === 'vrf' ? 'indoor' : sysType
  const oldest = now() - KEPT * DAY
  return told
    .filter((one) => one.at <= now() && one.at > oldest && (!sort || one.sort === sort))
    .filter(({ id }) => !gone.get(call.person)?.has(id))
    .sort((a, b) => b.at - a.at)
}

/** A message that the caller names; its id tells the project. */
const messageFor = (call: Call, id: unknown): Message =>
  messagesFor(call, String(id).split('-')[1]).find((one) => one.id === id) ??
  refuse(say(call, 'There is no such message', '消息不存在'), 404)

function row(call: Call, { id, at, type, title, content, link }: Message): SystemMessage {
  const { site, since } = buildingOf(siteOf(call, id.split('-')[1]))
  return {
    id,
    type,
    title: say(call, ...title),
    content: say(call, ...content),
    createTime: localText(at, site.zone),
    isRead: readBy(call.person).has(id) || at < since - NEWS,
    contentUrl: link && `${call.origin ?? ''}${VIEWER}${encodeURIComponent(reportLink('energy', link, call))}`,
  }
}

serve({
  getSystemFaultPage({ type, projectId, sysType, ...paging }, call) {
    if (type !== 'device_advent_tips') refuse(`Unknown list: ${String(type)}`)
    return paged(messagesFor(call, projectId, sysType), paging, (one) => row(call, one))
  },
  countBySysType({ projectId }, call) {
    const messages = messagesFor(call, projectId)
    const many = (sort: FamilyId) => messages.filter((one) => one.sort === sort).length
    return { total: messages.length, vrfCount: many('indoor'), commercialHeatPumpCount: many('commercialHeatPump') }
  },
  getSystemFaultDetail({ id }, call) {
    const message = messageFor(call, id)
    return { ...row(call, message), unsupportedMessage: message.more && say(call, ...message.more) }
  },
  readSystemFault({ msgId }, call) {
    readBy(call.person).add(messageFor(call, msgId).id)
    return true
  },
  deleteSystemFault({ ids }, call) {
    const messages = listIn(call, ids).map((id) => messageFor(call, id))
    const mine = keptIn(gone, call.person, () => new Set<string>())
    for (const { id } of messages) mine.add(id)
    return true
  },
})

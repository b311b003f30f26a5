import type { Envelope } from '@/api/calls'
import type { SystemMessage } from '@/api/calls/faults'
import type { PagedCall } from '@/api/pages'
import type { Route } from '@/config/pages'
import type { TextKey } from '@/locale'
import { zoned } from '@/utils/time'

/** The messages for a kind of equipment. `chips` are filters by the system that a message is about. */
export interface MessageKind {
  chips?: readonly { code: string; label: TextKey; sysType?: MessageAsk['sysType']; count: keyof MessageCounts }[]
  page: PagedCall<MessageAsk, SystemMessage>
  counts?(ask: { projectId: string; eventType: string }): Promise<Envelope<MessageCounts>>
  read(ask: { msgId: string; userId?: string }): Promise<unknown>
  remove(ask: { ids: string[] }): Promise<Envelope>
  detail: Route
}
interface MessageAsk {
  projectId: string
  type: 'device_advent_tips'
  sysType?: 'vrf' | 'commercialHeatPump'
}
interface MessageCounts {
  total: number
  vrfCount: number
  commercialHeatPumpCount: number
}

const TITLES: Partial<Record<SystemMessage['type'], TextKey>> = {
  notify_semiAnnualReport: 'page.message.report.halfYear',
  notify_monthReport: 'page.message.report.month',
  schedule_tips: 'page.message.report.schedule_tips',
  notify_after_sale_helper: 'page.message.report.notify_after_sale_helper',
}
export const titleOf = ({ type }: SystemMessage) => TITLES[type] ?? 'page.message.tips'

/** Reports are about a month that they name, so when they were sent does not matter. */
export const timeOf = ({ type, createTime }: Partial<SystemMessage>) =>
  type === 'notify_semiAnnualReport' || type === 'notify_monthReport' ? undefined : zoned(createTime) || '--'

const PHONE = /(\d+-\d+-\d+)/
const DAY = /^\d{4}-\d\d-\d\d$/
const LINK = /(https?:\/\/[a-z0-9%./-]+(?:\?[a-z0-9=&%.^-]*)?(?:#[a-zA-Z0-9=&/?%.^-]*)?)/

/** A text in pieces: what can be tapped, and what stands around it. */
const pieces = (text: string | undefined, what: RegExp) =>
  (text ?? '').split(what).map((part, i) => ({ text: part, taps: i % 2 === 1 }))
export const aroundPhones = (text?: string) =>
  pieces(text, PHONE).map((piece) => ({ ...piece, taps: piece.taps && !DAY.test(piece.text) }))
export const aroundLinks = (text?: string) => pieces(text, LINK)

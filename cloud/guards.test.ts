import type { IncomingMessage, ServerResponse } from 'node:http'
import { beforeAll, expect, test, vi } from 'vitest'
import type { ControlItem } from '../src/api/calls/control'
import type { EndpointName } from '../src/api/endpoints'
import { guards } from '../src/config/guards'
import { allRights, type Right } from '../src/config/rights'
import { asked, person } from './asked'
import { buildingOf } from './building/units'
import { assistant } from './chat'
import { startSession } from './people'
import { sites } from './projects'
import {
  begin,
  findQuestions,
  OWNER,
  places,
  put,
  questions,
  type Fields,
  type Place,
  type Question,
} from './questions'
import { isGivenIn } from './roles'
import { timetableOf } from './schedules/timetable'

/**
 * Every endpoint is asked by somebody who has all rights but one: it refuses exactly where the table says so. A right
 * that nothing asks for, a check that is gone and a check that the table does not know all show here.
 */
vi.spyOn(console, 'error').mockReturnValue()
beforeAll(findQuestions)

/** The assistant answers in pieces, so it is no endpoint like the others. */
const CHAT = '/apps-cloud-manager/v1/aigc/chat'

const table: Readonly<Record<Right, readonly (EndpointName | typeof CHAT)[]>> = guards

const tells = (name: string): Fields => {
  const list = [{ name, value: '1' }]
  return { controls: list, propertyList: list }
}
/**
 * Rights that only some commands need. The questions about them send such a command, and ask about schedules and
 * shortcuts that hold one.
 */
const about: Partial<Record<Right, Fields>> = {
  setLocks: tells('lockMode'),
  lockFan: tells('lockFanSpeed'),
  lockPower: tells('lockOn'),
  setChillers: tells('control_mode'),
  planSwitchOff: { forgetSmartSchId: '1' },
}
async function keep({ site }: Place, propertyList: readonly ControlItem[]) {
  for (const { commands } of timetableOf(buildingOf(site)).list)
    for (const command of commands) command.propertyList = propertyList
  const { data } = await asked('postQuickControlList', { projectId: site.id }, OWNER)
  for (const { id, context } of data ?? []) {
    const power = JSON.parse(context).filter(({ name }: ControlItem) => name === 'onOff')
    await asked('postQuickControlUpdate', { id, propertyList: [...power, ...propertyList] }, OWNER)
  }
}

const LACKING = 'ines'
/** Either of the two rights is enough to control chillers, so both are taken away. */
const instead: Partial<Record<Right, Right>> = { controlChillers: 'managePeople' }
async function beginWithout(right: Right) {
  await begin()
  const { kinds } = person(OWNER).memberships[0]!
  const held = allRights.filter((one) => one !== right && one !== instead[right])
  Object.assign(person(LACKING).memberships[0]!, { kinds, rights: held })
  const told = about[right]?.propertyList as ControlItem[] | undefined
  if (told) for (const place of places.filter(({ site }) => isGivenIn(site.kind, right))) await keep(place, told)
}

async function chatIsRefused(): Promise<boolean> {
  const end = vi.fn()
  const response = { writeHead: () => ({ end }), write: () => true, end } as unknown as ServerResponse
  const request = { headers: { 'sso-session': startSession(person(LACKING), 'main') } } as unknown as IncomingMessage
  await assistant({ api: CHAT, centre: 'main', body: Buffer.from('{"text":""}'), request, response })
  return String(end.mock.calls[0]?.[0]).includes('You may not do this')
}

async function isRefused(one: Question, right: Right): Promise<boolean> {
  const { errorMsg = '' } = await put(one, LACKING, undefined, { partitionId: one.id, ...about[right] })
  return /^(You may not do this|Only who manages the project may do this)$/.test(errorMsg)
}

/** The same question about other projects and heat pumps: where it was first asked the right may not exist. */
function elsewhere(one: Question, right: Right): Question[] {
  const at = one.place.ids.indexOf(one.id)
  const given = places.filter(({ site }) => isGivenIn(site.kind, right))
  const pumps = given.flatMap((place) => {
    const { units, groups } = buildingOf(sites.get(place.site.id)!)
    const group = [...groups.values()].find(({ family }) => family === 'commercialHeatPump')
    const unit = [...units.values()].find(({ family }) => family.id === 'commercialHeatPump')
    return unit && group ? { ...one, place: { ...place, nid: unit.nid }, id: group.id } : []
  })
  return [...given.map((place) => ({ ...one, place, id: place.ids[at] ?? one.id })), ...pumps]
}

test.each(allRights)('%s', async (right) => {
  const expected = new Set<string>([...table[right], ...(instead[right] ? table[instead[right]] : [])])
  await beginWithout(right)
  const refused = new Set<string>()
  for (const one of questions) if (await isRefused(one, right)) refused.add(one.name)
  for (const one of questions.filter(({ name }) => expected.has(name)).flatMap((one) => elsewhere(one, right))) {
    if (refused.has(one.name)) continue
    await beginWithout(right) // an earlier call may have taken away what this one is about
    if (await isRefused(one, right)) refused.add(one.name)
  }
  if (await chatIsRefused()) refused.add(CHAT)
  const hint = `what the cloud refuses without "${right}": ask for it there with "needs", or "needsFor" for devices, or correct config/guards.ts`
  expect([...refused].sort(), hint).toEqual([...expected].sort())
  expect(table[right], 'a right that guards nothing').not.toEqual([])
})

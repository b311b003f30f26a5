/*
 * Sends commands whose answers never reach the app although the machine carries them out, and
 * checks what cards and pages then make of it. The helper come switches a machine on and opens the
 * page; each test then switches it off, waits 40 seconds and looks at the result. The families are
 * shared by all tests, so their answersIn is put back after each one.
 */
import '../prove'
import { afterEach, expect, test } from 'vitest'
import type { EndpointName } from '@/api/endpoints'
import type { KindId } from '@/config/kinds'
import type { Route } from '@/config/pages'
import { goBack } from '@/shell/layers'
import { open } from '@/shell/stack'
import { person } from '../../cloud/asked'
import { buildingOf, change } from '../../cloud/building/units'
import { families, mainFamily } from '../../cloud/model/machines'
import { all, begin, near, one, overlay, pass, route, tap } from '../phone/phone'
import { untrueCard } from '../reading/untrue'
import { newSite, PEOPLE } from './people'

type Case = readonly [kind: KindId, command: EndpointName, list: Route, page: Route]
const CASES: readonly Case[] = [
  ['zef', 'deviceControl', 'pages/zef-device/index', 'pages/zef-single-control/index'],
  ['fengjipanguan', 'deviceControlFCU', 'pages/fcu/device/index', 'pages/fcu/single-control/index'],
  ['heatPump', 'heatpumpDeviceControl', 'pages/heatPump-device/index', 'pages/heatpump-remote-control/control/index'],
  ['lift', 'deviceControl', 'pages/lift/device', 'pages/lift/detail/index'],
]
const SLOW = 10_000
/**
 * Read while the module loads, before come overwrites the first answersIn.
 */
const usual = new Map([...families.values()].map((family) => [family, family.answersIn]))
afterEach(() => usual.forEach((answersIn, family) => (family.answersIn = answersIn)))

/** Opens a page on which the answer to every command gets lost, about a machine that is on. */
async function come(kind: KindId, command: EndpointName, page: Route, answersIn?: number, colleague?: string) {
  const [, , owner, id, holds] = PEOPLE.find(([one]) => one === kind)!
  const who = colleague ?? owner
  const site = newSite(id, holds)
  // Without a number this sets undefined, it does not keep the family's usual value.
  families.get(mainFamily[kind])!.answersIn = answersIn
  await begin(person(who), site, kind, 'pages/user/index', undefined, {
    does: (name) => ({ there: 20, back: 20, trouble: name === command ? 'back' : undefined }),
  })
  const building = buildingOf(site)
  const power = kind === 'lift' ? 'acStatus' : 'onOff'
  const [unit] = building.units.values()
  // On before the page opens, so the page starts out with a running machine and the tap on its
  // switch means off.
  change(unit!, [{ name: power, value: '1' }])
  open(page, { nid: unit!.nid, type: 'air' })
  await pass(3000)
  return { building, unit: unit!, isOn: () => unit!.settings[power] === '1' }
}

// Four cases with two values each make eight tests. The wait of 40 seconds outlasts even SLOW,
// which is 10.
test.each(CASES.flatMap((one) => [undefined, SLOW].map((answersIn) => [...one, answersIn] as const)))(
  'a card of %s tells what the machine has done, though the answer to %s is lost',
  async (kind, command, list, _, answersIn) => {
    const { building, unit, isOn } = await come(kind, command, list, answersIn)
    const card = () => all('[data-nid]').find(({ dataset }) => dataset.nid === unit.nid)!
    await tap(all('.switch', card())[0]!)
    await pass(40_000)
    expect(isOn()).toBe(false)
    expect(untrueCard(building, unit.nid)).toBeUndefined()
  },
)

test.each(CASES)('a page of %s does not call unsent what the machine has done', async (kind, command, _, page) => {
  const { isOn } = await come(kind, command, page)
  const power = one('.power') ?? all('.option').find((piece) => piece.closest('[data-command=acStatus]'))!
  await tap(power)
  await tap(one('.btn.wide')!)
  await pass(1000)
  if (overlay()) await tap(near('.btn').at(-1)!)
  await pass(40_000)
  expect(isOn()).toBe(false)
  // A page that took the change for unsent would ask here instead of leaving, so both the overlay
  // and the route are checked.
  void goBack()
  await pass(1000)
  expect([overlay()?.textContent, route()]).toEqual([undefined, 'pages/user/index'])
})

test('the page of a chiller tells whether it runs, though the answer to its command is lost', async () => {
  await come('water', 'postChillerControl', 'pages/water/device-control/index', 6000, 'jule')
  const isOn = () => all('.power').at(-1)!.getAttribute('aria-pressed')
  const before = isOn()
  await tap(all('.power').at(-1)!)
  await tap(near('.btn').at(-1)!)
  await pass(40_000)
  // The first value proves that the chiller was shown as running, so the second cannot just be
  // what the page began with.
  expect([before, isOn()]).toEqual(['true', 'false'])
})

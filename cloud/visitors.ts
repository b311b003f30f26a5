/** Whoever looks around without an account gets a demonstration of their own: what they try there reaches nobody. */
import { randomBytes } from 'node:crypto'
import { allRights, type Right } from '../src/config/rights'
import { forgetBuilding } from './building/units'
import { endSessions, people, tenants, type Person } from './people'
import { sites } from './projects'
import { demonstration, GUEST } from './seed'
import { addSite, addTenant } from './setup'

/** They open pages to read. Locks, groups, people and whatever costs money stay with those who run a building. */
const MAY: Readonly<Record<Right, boolean>> = {
  setLocks: false,
  lockFan: false,
  lockPower: false,
  changeGroups: false,
  nameUnits: false,
  controlChillers: false,
  switchChillers: false,
  setChillers: false,
  diagnoseChillers: true,
  askAssistant: true,
  openEnergyHome: true,
  planSwitchOff: false,
  lockTemperatures: false,
  managePeople: false,
  editRoles: false,
  removePeople: false,
}
const RIGHTS = allRights.filter((right) => MAY[right])

/** so many demonstrations stand at once; the oldest makes room for the next */
const MOST = 20

function dismiss({ id, currentTenantId }: Person) {
  endSessions(id)
  people.delete(id)
  tenants.delete(currentTenantId)
  for (const site of [...sites.values()])
    if (site.tenantId === currentTenantId) {
      sites.delete(site.id)
      forgetBuilding(site.id)
    }
}

export function welcome(centre: string): Person {
  const visitors = [...people.values()].filter(({ visitor }) => visitor)
  if (visitors.length >= MOST) dismiss(visitors[0]!)
  const guest = people.get(GUEST)!
  const tenant = Object.assign(addTenant(guest.name), { verification: 1 })
  for (const { id: _id, code: _code, tenantId: _tenant, name, ...more } of demonstration)
    addSite(tenant.id, name, { ...more, centre })
  const person: Person = {
    ...guest,
    id: `v${randomBytes(8).toString('hex')}`,
    phone: '',
    email: '',
    visitor: true,
    memberships: [{ tenantId: tenant.id, admin: false, kinds: demonstration.map(({ kind }) => kind), rights: RIGHTS }],
    currentTenantId: tenant.id,
    agreed: new Set(), // nobody has asked them yet
    lastProjects: new Map(),
  }
  people.set(person.id, person)
  return person
}

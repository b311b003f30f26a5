/*
 * Answers the calls by which managers of a company list, edit and hand out roles. A role belongs
 * to the company's list; a person holds it through a place in their membership, which ties it to
 * one site and to a set of device nids, or to the whole site where `units` is undefined. The
 * writing handlers work on the stored objects themselves, so their checks come first and a refusal
 * leaves nothing half done. `mayAt` weighs the caller's reach, `gives` the rights handed on. Where
 * rights or places have changed, `followPlaces` then brings the membership into line.
 */
import { changeTenant } from './account'
import { randomBytes } from 'node:crypto'
import type { Member, ScopeGroup } from '../src/api/calls/members'
import type { Right } from '../src/config/rights'
import { buildingOf, partOf, tree } from './building/units'
import type { Building, Site } from './model/machines'
import { now } from './core/clock'
import { listIn, paged, refuse, say, serve, type Call } from './core/serve'
import {
  findPerson,
  mailbox,
  membershipOf,
  people,
  tenants,
  type Membership,
  type Person,
  type Place,
  type Role,
} from './people'
import { buildingFor, followPlaces, heldAt, mayFor, needs, needsAnywhere, siteOf, sites, visible } from './projects'
import { isMenu, MANAGER, menuTree, rightsIn, rightsOf, rolesOf, roleTexts } from './roles'

const tenantOf = (call: Call) =>
  tenants.get(call.person.currentTenantId) ?? refuse(say(call, 'Choose a company first.', '请先选择企业'))
/**
 * Searches only the roles of the caller's current company, so the id of another company's role
 * ends in the same 404 as an unknown one.
 */
const roleOf = (call: Call, id: unknown) =>
  rolesOf(tenantOf(call)).find((role) => role.id === String(id)) ??
  refuse(say(call, 'There is no such role', '角色不存在'), 404)

/** Whether the caller has a right for everything that a place covers. */
const mayAt = (call: Call, { siteId, units }: Pick<Place, 'siteId' | 'units'>, right: Right = 'managePeople') =>
  mayFor(membershipOf(call.person), heldAt(siteId, units), right)

/** Refuses to give rights that the caller does not have for all of these places. */
function gives(call: Call, given: readonly Right[], places: readonly Pick<Place, 'siteId' | 'units'>[]) {
  // Without a membership the caller has no rights, so anything but an empty `given` is refused.
  // With no `places`, as for a role that nobody holds, only the caller's own list of rights
  // decides.
  const own = membershipOf(call.person)?.rights ?? []
  if (given.every((right) => own.includes(right) && places.every((place) => mayAt(call, place, right)))) return
  refuse(say(call, 'You cannot give rights that you do not have', '不能授予您没有的权限'), 403)
}

/**
 * Hands out the membership object itself, not a copy: handlers change people by writing to what
 * they find here.
 */
const inTenant = (tenantId: string) =>
  [...people.values()].flatMap((person) => {
    const membership = person.memberships.find((one) => one.tenantId === tenantId)
    return membership ? [{ person, membership }] : []
  })

/**
 * Places at a site that is gone from `sites` are left out, so they cannot stop a role from being
 * changed.
 */
const placesIn = (roleId: string, tenantId: string) =>
  inTenant(tenantId).flatMap(({ membership: { places = [] } }) =>
    places.filter((one) => one.roleId === roleId && sites.has(one.siteId)),
  )
/** A role allows the same in all projects, so it is changed only by somebody who manages all who hold it. */
const mayChange = (call: Call, role: Role) =>
  !role.fixed && placesIn(role.id, call.person.currentTenantId).every((place) => mayAt(call, place))
function ownRole(call: Call, id: unknown): Role {
  const role = roleOf(call, id)
  if (role.fixed) refuse(say(call, 'This role cannot be changed', '系统角色不可修改'), 403)
  // `mayChange` is false for fixed roles too, so this must come after the check above for the
  // caller to get the right reason.
  if (!mayChange(call, role))
    refuse(say(call, 'People whom you do not manage hold this role', '此角色中有您无权管理的人员'), 403)
  return role
}

/**
 * Finds a place by its id among everybody in the caller's company and checks `right` for all that
 * it covers. The place comes back as the stored object, which callers change directly or take out
 * of its list by identity.
 */
function placeOf(call: Call, id: unknown, right: Right = 'managePeople') {
  for (const { person, membership } of inTenant(call.person.currentTenantId)) {
    const place = membership.places?.find((one) => one.id === String(id))
    if (!place) continue
    siteOf(call, place.siteId)
    if (!mayAt(call, place, right)) beyond(call)
    return { person, membership, place }
  }
  return refuse(say(call, 'This person is no longer in the role', '该人员已不在此角色中'), 404)
}
const beyond = (call: Call) =>
  refuse(say(call, 'This person also reaches devices that you do not manage', '该人员还拥有您无权管理的设备'), 403)

/** Nobody changes their own permissions: they could shut themselves out. */
function notOwn(call: Call, person: Person) {
  if (person === call.person)
    refuse(say(call, 'Your own permissions are changed by another manager', '您自己的权限需由其他管理员修改'), 403)
}

/** The devices that a manager hands on must be in their own reach. */
function unitsIn(call: Call, site: Site, nids: readonly string[]): readonly string[] {
  const { units } = buildingFor(call, site.id)
  // One nid out of reach refuses the whole list. An empty list passes, so callers decide what that
  // means. Duplicates stay in the result; callers put it into a Set.
  if (!listIn(call, nids).every((nid) => units.has(nid)))
    refuse(say(call, 'There is no such device', '设备不存在'), 404)
  return nids
}

/** The tree of groups with only the `held` devices that the caller reaches too. */
function scopeTree(building: Building, held: ReadonlySet<string>, word: string): ScopeGroup[] {
  // Works from the leaves up: a group's total needs the totals of its narrowed children first.
  const narrow = (nodes: ScopeGroup[]): ScopeGroup[] =>
    nodes.flatMap((node) => {
      const children = narrow(node.children ?? [])
      const groupDeviceDtoList = node.groupDeviceDtoList?.filter(({ deviceNid }) => held.has(deviceNid)) ?? []
      // The sum starts with the group's own devices: 2 held here and children with 3 and 0 give 5,
      // and the child with 0 has already been dropped. `selectDeviceTotal` is there on all
      // children, as `narrow` sets it on what it returns.
      const selectDeviceTotal = children.reduce((sum, one) => sum + one.selectDeviceTotal!, groupDeviceDtoList.length)
      // A group goes only if nothing in it or below it is held, so a parent without devices of its
      // own stays as the way to its children. The spread leaves the nodes from `tree` unchanged.
      return selectDeviceTotal ? [{ ...node, children, groupDeviceDtoList, selectDeviceTotal }] : []
    })
  return narrow(tree(building, true, word))
}

const named = (name: unknown) => {
  // A missing or blank name becomes an empty text, which all names include, so it filters nobody
  // out.
  const text = String(name ?? '')
    .trim()
    .toLowerCase()
  return ({ person }: { person: Person }) => person.name.toLowerCase().includes(text)
}

/** Everybody in a project's roles; those who run the company are its managers without being put there. */
function holders(call: Call, site: Site) {
  const roles = rolesOf(tenantOf(call))
  // A place with a device list counts for a limited caller if it shares at least one device with
  // their reach: with `only` {a, b}, units {b, c} are near and {c} are not. A place for the whole
  // site is near to any caller.
  const near = (units: Place['units']) => !site.only || !units || [...units].some((nid) => site.only!.has(nid))
  return inTenant(site.tenantId).flatMap(({ person, membership }) => {
    // One row without a place stands for a manager of the company, whatever places their
    // membership lists. Callers tell these rows by the missing `place`.
    if (membership.admin)
      return [{ person, role: roles.find(({ code }) => code === MANAGER)!, place: undefined as Place | undefined }]
    return (membership.places ?? [])
      .filter(({ siteId, units }) => siteId === site.id && near(units))
      .flatMap((place) => {
        // Somebody with several roles here gets a row for each; a place whose role is not in the
        // company's list gives none.
        const role = roles.find(({ id }) => id === place.roleId)
        return role ? [{ person, role, place }] : []
      })
  })
}

function switched(call: Call, ask: { roleId: unknown; userId: unknown; projectId?: unknown }, on: boolean) {
  needsAnywhere(call, 'managePeople')
  const role = roleOf(call, ask.roleId)
  // Without a `projectId` the switch covers the role in all projects that the caller sees,
  // otherwise in that one only.
  const near = new Set(
    (ask.projectId === undefined ? visible(call) : [siteOf(call, ask.projectId)]).map(({ id }) => id),
  )
  const found = inTenant(call.person.currentTenantId).find(({ person }) => person.id === String(ask.userId))
  const places = found?.membership.places?.filter((one) => one.roleId === role.id && near.has(one.siteId)) ?? []
  if (!found || !places.length)
    return refuse(say(call, 'This person is no longer in the role', '该人员已不在此角色中'), 404)
  // One place out of reach refuses the whole request, rather than switching some places and
  // leaving others.
  if (!places.every((place) => mayAt(call, place))) beyond(call)
  notOwn(call, found.person)
  // Only switching on hands out rights, so somebody may switch off a role with rights that they
  // lack.
  if (on) gives(call, rightsOf(role), places)
  for (const place of places) place.on = on
  // Gets nothing but the membership, so it has to run after the loop has set the places.
  followPlaces(found.membership)
  return true
}

const roleText = (call: Call, ask: { roleName: string; roleDesc: string }, except?: string) => {
  const [name, note] = [String(ask.roleName ?? '').trim(), String(ask.roleDesc ?? '').trim()]
  if (!name || name.length > 50 || note.length > 50) refuse(say(call, 'Name the role in 50 characters', '角色名称无效'))
  // `except` is the id of the role being edited, so it can be saved under the name it has. Names
  // are compared after trimming, but with their case: "Guard" and "guard" may both exist.
  if (rolesOf(tenantOf(call)).some((role) => role.name === name && role.id !== except))
    refuse(say(call, 'There is a role with this name', '角色名称已存在'))
  return { name, note }
}

serve({
  postRoleList(_ask, call) {
    needsAnywhere(call, 'managePeople')
    // `isEditable` and `isGrantable` are independent: a fixed role is not editable, yet may be
    // granted by somebody who has all its rights. A role without rights is grantable to anybody
    // who gets this far.
    return rolesOf(tenantOf(call)).map((role) => ({
      ...roleTexts(role, call.language),
      roleId: role.id,
      roleCode: role.code,
      sysDefault: role.fixed ? 1 : 0,
      isEditable: mayChange(call, role),
      isGrantable: rightsOf(role).every((right) => membershipOf(call.person)!.rights.includes(right)),
    }))
  },
  postRoleCreate(ask, call) {
    needsAnywhere(call, 'managePeople')
    const id = `${tenantOf(call).id}-${randomBytes(4).toString('hex')}`
    // `roleText` runs before the push, so a refused name adds nothing. The new role has no menus
    // until `postMenuPermissionUpdate` sets them.
    rolesOf(tenantOf(call)).push({ ...roleText(call, ask), id, fixed: false, menus: new Set() })
    return id
  },
  postRoleUpdate(ask, call) {
    needsAnywhere(call, 'managePeople')
    const role = ownRole(call, ask.roleId)
    // `cn` is cleared with the change of name, so that no earlier text of the role outlives it.
    return !!Object.assign(role, roleText(call, ask, role.id), { cn: undefined })
  },
  postRoleDelete({ roleId }, call) {
    needsAnywhere(call, 'managePeople')
    const role = ownRole(call, roleId)
    const roles = rolesOf(tenantOf(call))
    roles.splice(roles.indexOf(role), 1)
    // Places that name the role go from all memberships, or they would point to a role that no
    // longer exists. `ownRole` has to run before this, as it judges by those very places.
    for (const { membership } of inTenant(call.person.currentTenantId)) {
      if (membership.places) membership.places = membership.places.filter((place) => place.roleId !== role.id)
      followPlaces(membership)
    }
    return true
  },
  postMenuPermissionListByRole({ ownId }, call) {
    needsAnywhere(call, 'managePeople')
    return menuTree(call.language, roleOf(call, ownId).menus)
  },
  postMenuPermissionUpdate({ ownId, menuIds }, call) {
    needsAnywhere(call, 'editRoles')
    const role = ownRole(call, ownId)
    // Takes a list, a single value or nothing: 7 becomes [7], and a missing `menuIds` empties the
    // role. Repeated ids fall together in the Set.
    const menus = new Set([menuIds ?? []].flat().map(Number).filter(isMenu))
    // Only added menus are weighed: going from {1, 2} to {2, 3} asks for the rights in 3, while
    // taking 1 away asks for none. This has to be worked out before `role.menus` is replaced.
    const more = rightsIn([...menus].filter((id) => !role.menus.has(id)))
    gives(call, more, placesIn(role.id, call.person.currentTenantId))
    role.menus = menus
    // The role must have its new menus by now, since what its holders may do depends on them.
    for (const { membership } of inTenant(call.person.currentTenantId)) followPlaces(membership)
    return true
  },

  postMembersPage(ask, call) {
    const site = siteOf(call, ask.projectId)
    needs(call, 'managePeople', site)
    const role = roleOf(call, ask.roleId)
    const building = buildingFor(call, site.id)
    const rows = holders(call, site).filter((one) => one.role === role && named(ask.userName)(one))
    // A row without a place gets an `admin-` id, cannot be edited and counts as reaching
    // everything. For a place without `units`, the tree shows all devices that the caller reaches.
    return paged(rows, ask, ({ person, place }): Member => ({
      id: place?.id ?? `admin-${person.id}`,
      userId: person.id,
      userName: person.name,
      phone: person.phone,
      personalEmail: person.email,
      isAdmin: !place,
      isEditable: !!place && person !== call.person && mayAt(call, place),
      isAuthorized: place?.on ?? true,
      containOutdoor: !place || place.outdoor ? 1 : 0,
      groupDtoList: place
        ? scopeTree(building, place.units ?? new Set(building.units.keys()), say(call, 'Ungrouped', '未分组'))
        : [],
    }))
  },
  postPermissionEnable: (ask, call) => switched(call, ask, true),
  postPermissionDisabled: (ask, call) => switched(call, ask, false),
  postAuthorityDeleteUserFromRole({ id }, call) {
    needsAnywhere(call, 'removePeople')
    // These ids are made up by `postMembersPage` and belong to no place, so `placeOf` would answer
    // that the person is no longer in the role.
    if (String(id).startsWith('admin-'))
      refuse(say(call, 'Who runs the company cannot be removed here', '不能移除企业管理员'), 403)
    const { person, membership, place } = placeOf(call, id, 'removePeople')
    notOwn(call, person)
    // Takes away this one place; the person's other roles stay, and so does the membership, even
    // with no place left.
    membership.places = membership.places!.filter((one) => one !== place)
    followPlaces(membership)
    return true
  },
  postAuthorityPageQueryUser(ask, call) {
    const site = siteOf(call, ask.projectId)
    needs(call, 'managePeople', site)
    const rows = holders(call, site).filter(named(ask.userName))
    return paged(rows, ask, ({ person, role }) => ({
      userId: person.id,
      roleId: role.id,
      userName: person.name,
      phone: person.phone,
      roleName: roleTexts(role, call.language).roleName,
    }))
  },
  getUserSetRangeList({ excludeRoleId, projectId, name }, call) {
    const site = siteOf(call, projectId)
    needs(call, 'managePeople', site)
    // Holders of `excludeRoleId` are ticked, not left out: the answer lists the whole company.
    // Somebody whose devices all lie outside a limited caller's reach is not ticked.
    const holding = new Set(
      holders(call, site).flatMap(({ person, role }) => (role.id === String(excludeRoleId) ? [person.id] : [])),
    )
    return inTenant(site.tenantId)
      .filter(named(name))
      .map(({ person, membership }) => ({
        id: person.id,
        name: person.name,
        phone: person.phone,
        check: holding.has(person.id),
        isAdmin: membership.admin,
      }))
  },
  postDeptListByUser(_ask, call) {
    const words = (id: string, en: string, cn: string, ...childDepts: { deptId: string; deptName: string }[]) => ({
      deptId: id,
      deptName: say(call, en, cn),
      childDepts,
    })
    return [
      words(
        'd1',
        'Building services',
        '楼宇服务',
        words('d2', 'Technicians', '技术员'),
        words('d3', 'Reception', '前台'),
      ),
      words('d4', 'Tenants', '租户'),
    ]
  },
  postManageStaffAdd({ username, phone, email }, call) {
    needsAnywhere(call, 'managePeople')
    const name = String(username ?? '').trim()
    const [to, mail] = [String(phone ?? '').trim(), String(email ?? '').trim()]
    if (!name || !(to || mail)) refuse(say(call, 'A name and an address are needed', '请填写姓名和联系方式'))
    if ([name, to, mail].some((text) => text.length > 200)) refuse(say(call, 'This is too long', '内容过长'))
    const { id: tenantId, name: company } = tenantOf(call)
    const write = (en: string, cn: string) => {
      for (const address of [to, mail])
        if (address) mailbox.unshift({ to: address, purpose: `${company}: ${say(call, en, cn)}`, code: '', at: now() })
    }
    // A new member starts without rights or places and gets them only when a role is saved for
    // them.
    const entry: Membership = { tenantId, admin: false, kinds: [], rights: [], places: [] }
    // The Set merges a person found by both phone and email into one, so `other` is there only if
    // the two addresses lead to different accounts.
    const [known, other] = new Set([to, mail].flatMap((address) => findPerson(address) ?? []))
    if (known) {
      if (other) refuse(say(call, 'These addresses belong to two accounts', '手机号与邮箱属于不同账号'))
      if (known.memberships.some((one) => one.tenantId === tenantId))
        refuse(say(call, 'This person has an account already: add them to a role', '该账号已存在，请在角色中添加'))
      known.memberships.push(entry)
      // Counted after the push, so 1 means that this is their first company and it becomes the
      // current one. Whoever has others stays where they are and is told how to switch.
      if (known.memberships.length === 1) changeTenant(known, tenantId)
      write('you can choose this company under "Me"', '您可在“我的”中切换到该企业')
      return { userId: known.id }
    }
    const id = `u${randomBytes(4).toString('hex')}`
    people.set(id, {
      id,
      name,
      phone: to,
      email: mail,
      password: '', // chosen by the person, who signs up
      memberships: [entry],
      currentTenantId: tenantId,
      agreed: new Set(),
      lastProjects: new Map(),
    })
    write('an account waits for you at this address', '已用此号码或邮箱为您创建账号')
    return { userId: id }
  },
  postAuthoritySaveRoleUserAndUserDevice(ask, call) {
    needsAnywhere(call, 'managePeople')
    const site = siteOf(call, ask.projectId)
    const roles = listIn(call, ask.roleIdList).map((id) => roleOf(call, id))
    const found = inTenant(site.tenantId).find(({ person }) => person.id === String(ask.userId))
    if (!found) return refuse(say(call, 'There is no such person', '人员不存在'), 404)
    if (found.membership.admin)
      refuse(say(call, 'This person reaches everything already', '该人员已是管理员，无需授权'))
    // chosen devices narrow a system role too; only an empty choice means all that the caller manages
    const whole = Array.isArray(ask.deviceNidList) && !ask.deviceNidList.length && roles.every(({ fixed }) => fixed)
    // With only system roles and an empty list, a caller limited to {a, b} gives {a, b}, and one
    // without limits gives undefined, the whole site. If a role of the company's own is among
    // them, an empty list gives a place without devices.
    const units = whole ? site.only : new Set(unitsIn(call, site, ask.deviceNidList))
    const given = { siteId: site.id, units }
    if (!mayAt(call, given)) beyond(call)
    for (const role of roles) gives(call, rightsOf(role), [given])
    const outdoor = ask.containOutdoor === 1
    // Also stores the new list in the membership, so that the pushes below reach it.
    const places = (found.membership.places ??= [])
    const heldIn = (role: Role) => places.find((one) => one.siteId === site.id && one.roleId === role.id)
    // `containOutdoor` counts for all devices of a place, so the caller has to manage those too that others have given
    for (const held of roles.flatMap((role) => heldIn(role) ?? []))
      if (outdoor && held.on && !held.outdoor && !mayAt(call, held)) beyond(call)
    for (const role of roles) {
      // Looked up anew in each round: if a role is listed twice, the second round finds the place
      // that the first one made, and there stays one place for a role at a site.
      const held = heldIn(role)
      // A place that is on gets the union: {a, b} and {b, c} give {a, b, c}, and if either side is
      // the whole site, so is the result. A place that was switched off is replaced instead, so
      // its former devices do not come back with it.
      if (!held) places.push({ id: randomBytes(6).toString('hex'), roleId: role.id, on: true, outdoor, ...given })
      // for somebody who is in the role already, devices are only added
      else if (held.on)
        Object.assign(held, {
          outdoor: held.outdoor || outdoor,
          units: held.units && units && new Set([...held.units, ...units]),
        })
      else Object.assign(held, { on: true, outdoor, units })
    }
    followPlaces(found.membership)
    return true
  },
  postAuthorityUpdateUserAndDevice({ id, deviceNidList, containOutdoor }, call) {
    needsAnywhere(call, 'managePeople')
    const { person, place } = placeOf(call, id)
    notOwn(call, person)
    const site = siteOf(call, place.siteId)
    // Unlike saving a role for somebody, this list replaces the devices held, so any that it
    // leaves out are taken away.
    const units = new Set(unitsIn(call, site, deviceNidList))
    // From {a, b} to {b, c} only c is new, and only for it must the caller have the role's rights.
    // A place for the whole site has no new devices, as it covers them all.
    const more = place.units ? [...units].filter((nid) => !place.units!.has(nid)) : []
    if (more.length) gives(call, rightsOf(roleOf(call, place.roleId)), [{ siteId: site.id, units: new Set(more) }])
    // whoever reaches the whole project, also what comes later, goes on doing so until something is taken away
    const whole = !place.units && units.size === buildingOf(site).units.size
    // With 10 devices in the building, a whole-site place saved with all 10 stays undefined; saved
    // with 9 it becomes a fixed list, which later devices do not join. A list that happens to name
    // all 10 stays a list.
    Object.assign(place, { units: whole ? undefined : units, outdoor: containOutdoor === 1 })
    return true
  },
  getTreeWithDevice2: ({ projectId }, call) =>
    tree(partOf(buildingFor(call, projectId)), true, say(call, 'Ungrouped', '未分组')),
})

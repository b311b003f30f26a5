import { randomBytes } from 'node:crypto'
import type { Member, ScopeGroup } from '../src/api/calls/members'
import { partOf, tree } from './building/units'
import type { Building, Site } from './model/machines'
import { listIn, paged, refuse, say, serve, type Call } from './core/serve'
import { findPerson, membershipOf, people, seal, tenants, type Membership, type Person, type Place } from './people'
import { buildingFor, needs, siteOf, sites, visible, wholeOnly } from './projects'
import { codesOf, isMenu, MANAGER, menuTree, rightsOf, rolesOf, roleTexts } from './roles'

const tenantOf = (call: Call) =>
  tenants.get(call.person.currentTenantId) ?? refuse(say(call, 'Choose a company first.', '请先选择企业'))
const roleOf = (call: Call, id: unknown) =>
  rolesOf(tenantOf(call)).find((role) => role.id === String(id)) ??
  refuse(say(call, 'There is no such role', '角色不存在'), 404)
const ownRole = (call: Call, id: unknown) => {
  const role = roleOf(call, id)
  return role.fixed ? refuse(say(call, 'This role cannot be changed', '系统角色不可修改'), 403) : role
}
const manages = (call: Call, code = '/auth-center') => needs(call, code)

/** Nobody gives away more than they hold. */
function gives(call: Call, codes: readonly string[]) {
  const own = membershipOf(call.person)?.rights ?? []
  if (!membershipOf(call.person)?.admin && codes.some((code) => !own.includes(code)))
    refuse(say(call, 'You cannot give rights that you do not have', '不能授予您没有的权限'), 403)
}

const inTenant = (tenantId: string) =>
  [...people.values()].flatMap((person) => {
    const membership = person.memberships.find((one) => one.tenantId === tenantId)
    return membership ? [{ person, membership }] : []
  })

/** What somebody may open and do follows from the places they hold. */
function settle(membership: Membership) {
  if (!membership.places) return
  const held = membership.places.filter(({ on }) => on)
  const roles = rolesOf(tenants.get(membership.tenantId)!)
  membership.kinds = [...new Set(held.flatMap(({ siteId }) => sites.get(siteId)?.kind ?? []))]
  membership.rights = [...new Set(held.flatMap(({ roleId }) => rightsOf(roles.find(({ id }) => id === roleId))))]
}

function placeOf(call: Call, id: unknown) {
  for (const { person, membership } of inTenant(call.person.currentTenantId)) {
    const place = membership.places?.find((one) => one.id === String(id))
    if (place) return siteOf(call, place.siteId) && { person, membership, place }
  }
  return refuse(say(call, 'This person is no longer in the role', '该人员已不在此角色中'), 404)
}

/** The devices that a manager hands on must be in their own reach. */
function unitsIn(call: Call, site: Site, nids: readonly string[]): readonly string[] {
  const { units } = buildingFor(call, site.id)
  if (!listIn(call, nids).every((nid) => units.has(nid)))
    refuse(say(call, 'There is no such device', '设备不存在'), 404)
  return nids
}

/** The devices that somebody holds, as far as the caller reaches them too. */
function scopeTree(building: Building, held: ReadonlySet<string>, word: string): ScopeGroup[] {
  const narrow = (nodes: ScopeGroup[]): ScopeGroup[] =>
    nodes.flatMap((node) => {
      const children = narrow(node.children ?? [])
      const groupDeviceDtoList = node.groupDeviceDtoList?.filter(({ deviceNid }) => held.has(deviceNid)) ?? []
      const selectDeviceTotal = children.reduce((sum, one) => sum + one.selectDeviceTotal!, groupDeviceDtoList.length)
      return selectDeviceTotal ? [{ ...node, children, groupDeviceDtoList, selectDeviceTotal }] : []
    })
  return narrow(tree(building, true, word))
}

const named = (name: unknown) => {
  const text = String(name ?? '')
    .trim()
    .toLowerCase()
  return ({ person }: { person: Person }) => person.name.toLowerCase().includes(text)
}

/** Everybody in a project's roles; those who run the company are its managers without being put there. */
function holders(call: Call, site: Site) {
  const roles = rolesOf(tenantOf(call))
  return inTenant(site.tenantId).flatMap(({ person, membership }) => {
    if (membership.admin)
      return [{ person, role: roles.find(({ code }) => code === MANAGER)!, place: undefined as Place | undefined }]
    return (membership.places ?? [])
      .filter(({ siteId }) => siteId === site.id)
      .flatMap((place) => {
        const role = roles.find(({ id }) => id === place.roleId)
        return role ? [{ person, role, place }] : []
      })
  })
}

function switched(call: Call, roleId: unknown, userId: unknown, on: boolean) {
  manages(call)
  const role = roleOf(call, roleId)
  if (on) gives(call, rightsOf(role))
  const found = inTenant(call.person.currentTenantId).find(({ person }) => person.id === String(userId))
  const near = new Set(visible(call).map(({ id }) => id))
  const places = found?.membership.places?.filter((one) => one.roleId === role.id && near.has(one.siteId)) ?? []
  if (!found || !places.length)
    return refuse(say(call, 'This person is no longer in the role', '该人员已不在此角色中'), 404)
  for (const place of places) place.on = on
  settle(found.membership)
  return true
}

const roleText = (call: Call, ask: { roleName: string; roleDesc: string }, except?: string) => {
  const [name, note] = [String(ask.roleName ?? '').trim(), String(ask.roleDesc ?? '').trim()]
  if (!name || name.length > 50 || note.length > 50) refuse(say(call, 'Name the role in 50 characters', '角色名称无效'))
  if (rolesOf(tenantOf(call)).some((role) => role.name === name && role.id !== except))
    refuse(say(call, 'There is a role with this name', '角色名称已存在'))
  return { name, note }
}

serve({
  postRoleList(_ask, call) {
    manages(call)
    return rolesOf(tenantOf(call)).map((role) => ({
      ...roleTexts(role, call.language),
      roleId: role.id,
      roleCode: role.code,
      sysDefault: role.fixed ? 1 : 0,
    }))
  },
  postRoleCreate(ask, call) {
    manages(call)
    const id = `${tenantOf(call).id}-${randomBytes(4).toString('hex')}`
    rolesOf(tenantOf(call)).push({ ...roleText(call, ask), id, fixed: false, menus: new Set() })
    return id
  },
  postRoleUpdate(ask, call) {
    manages(call)
    const role = ownRole(call, ask.roleId)
    return !!Object.assign(role, roleText(call, ask, role.id), { cn: undefined })
  },
  postRoleDelete({ roleId }, call) {
    manages(call)
    const role = ownRole(call, roleId)
    const roles = rolesOf(tenantOf(call))
    roles.splice(roles.indexOf(role), 1)
    for (const { membership } of inTenant(call.person.currentTenantId)) {
      if (membership.places) membership.places = membership.places.filter((place) => place.roleId !== role.id)
      settle(membership)
    }
    return true
  },
  postMenuPermissionListByRole({ ownId }, call) {
    manages(call)
    return menuTree(call.language, roleOf(call, ownId).menus)
  },
  postMenuPermissionUpdate({ ownId, menuIds }, call) {
    manages(call, 'authCenter_edit')
    const role = ownRole(call, ownId)
    const menus = new Set([menuIds ?? []].flat().map(Number).filter(isMenu))
    gives(call, codesOf([...menus].filter((id) => !role.menus.has(id))))
    role.menus = menus
    for (const { membership } of inTenant(call.person.currentTenantId)) settle(membership)
    return true
  },

  postMembersPage(ask, call) {
    manages(call)
    const site = siteOf(call, ask.projectId)
    const role = roleOf(call, ask.roleId)
    const building = buildingFor(call, site.id)
    const rows = holders(call, site).filter((one) => one.role === role && named(ask.userName)(one))
    return paged(rows, ask, ({ person, place }): Member => ({
      id: place?.id ?? `admin-${person.id}`,
      userId: person.id,
      userName: person.name,
      phone: person.phone,
      personalEmail: person.email,
      isAdmin: !place,
      isAuthorized: place?.on ?? true,
      containOutdoor: !place || place.outdoor ? 1 : 0,
      groupDtoList: place
        ? scopeTree(building, place.units ?? new Set(building.units.keys()), say(call, 'Ungrouped', '未分组'))
        : [],
    }))
  },
  postPermissionEnable: ({ roleId, userId }, call) => switched(call, roleId, userId, true),
  postPermissionDisabled: ({ roleId, userId }, call) => switched(call, roleId, userId, false),
  postAuthorityDeleteUserFromRole({ id }, call) {
    manages(call, 'authCenter_remove')
    if (String(id).startsWith('admin-'))
      refuse(say(call, 'Who runs the company cannot be removed here', '不能移除企业管理员'), 403)
    const { membership, place } = placeOf(call, id)
    membership.places = membership.places!.filter((one) => one !== place)
    settle(membership)
    return true
  },
  postAuthorityPageQueryUser(ask, call) {
    manages(call)
    const rows = holders(call, siteOf(call, ask.projectId)).filter(named(ask.userName))
    return paged(rows, ask, ({ person, role }) => ({
      userId: person.id,
      roleId: role.id,
      userName: person.name,
      phone: person.phone,
      roleName: roleTexts(role, call.language).roleName,
    }))
  },
  getUserSetRangeList({ excludeRoleId, projectId, name }, call) {
    manages(call)
    const site = siteOf(call, projectId)
    // who runs the company reaches everything already
    const holding = new Set(
      holders(call, site).flatMap(({ person, role, place }) =>
        !place || role.id === String(excludeRoleId) ? [person.id] : [],
      ),
    )
    return inTenant(site.tenantId)
      .filter(named(name))
      .map(({ person }) => ({ id: person.id, name: person.name, phone: person.phone, check: holding.has(person.id) }))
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
    manages(call)
    const name = String(username ?? '').trim()
    const [to, mail] = [String(phone ?? '').trim(), String(email ?? '').trim()]
    if (!name || !(to || mail)) refuse(say(call, 'A name and an address are needed', '请填写姓名和联系方式'))
    if ((to && findPerson(to)) || (mail && findPerson(mail)))
      refuse(say(call, 'This person has an account already: add them to a role', '该账号已存在，请在角色中添加'))
    const id = `u${randomBytes(4).toString('hex')}`
    const tenantId = tenantOf(call).id
    people.set(id, {
      id,
      name,
      phone: to,
      email: mail,
      // nobody knows it: the person chooses one by "forgotten password"
      password: seal(randomBytes(16).toString('hex')),
      memberships: [{ tenantId, admin: false, kinds: [], rights: [], places: [] }],
      currentTenantId: tenantId,
      agreed: new Set(),
      lastProjects: new Map(),
    })
    return { userId: id }
  },
  postAuthoritySaveRoleUserAndUserDevice(ask, call) {
    manages(call)
    const site = siteOf(call, ask.projectId)
    const roles = listIn(call, ask.roleIdList).map((id) => roleOf(call, id))
    const found = inTenant(site.tenantId).find(({ person }) => person.id === String(ask.userId))
    if (!found) return refuse(say(call, 'There is no such person', '人员不存在'), 404)
    if (found.membership.admin)
      refuse(say(call, 'This person reaches everything already', '该人员已是管理员，无需授权'))
    for (const role of roles) gives(call, rightsOf(role))
    // chosen devices narrow a system role too; only an empty choice means the whole project
    const whole = Array.isArray(ask.deviceNidList) && !ask.deviceNidList.length && roles.every(({ fixed }) => fixed)
    if (whole) wholeOnly(call, site)
    const units = whole ? undefined : new Set(unitsIn(call, site, ask.deviceNidList))
    const kept = (found.membership.places ?? []).filter(
      ({ siteId, roleId }) => siteId !== site.id || !ask.roleIdList.includes(roleId),
    )
    found.membership.places = [
      ...kept,
      ...roles.map(({ id }) => ({
        id: randomBytes(6).toString('hex'),
        siteId: site.id,
        roleId: id,
        on: true,
        outdoor: ask.containOutdoor === 1,
        units,
      })),
    ]
    settle(found.membership)
    return true
  },
  postAuthorityUpdateUserAndDevice({ id, deviceNidList, containOutdoor }, call) {
    manages(call)
    const { place } = placeOf(call, id)
    const site = siteOf(call, place.siteId)
    if (!place.units) wholeOnly(call, site)
    // what the caller does not reach stays as it is
    const beyond = [...(place.units ?? [])].filter((nid) => site.only && !site.only.has(nid))
    place.units = new Set([...unitsIn(call, site, deviceNidList), ...beyond])
    place.outdoor = containOutdoor === 1
    return true
  },
  getTreeWithDevice2: ({ projectId }, call) =>
    tree(partOf(buildingFor(call, projectId)), true, say(call, 'Ungrouped', '未分组')),
})

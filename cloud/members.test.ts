/*
 * Tests who may do what in the local cloud: colleagues with limited roles, gateways, proof of a
 * company, signing up and the limits of managers. One cloud runs for all tests, and the data is
 * seeded anew before each. Most steps go over HTTP through call, as the app would do it, while
 * asked, person and the imported state reach the cloud within the same process.
 */
import { constants, publicEncrypt } from 'node:crypto'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { publicKey } from '../build/local-key'
import { asked, person } from './asked'
import { buildingOf } from './building/units'
import { startCloud } from './main'
import { mailbox } from './people'
import { sites } from './projects'
import { PASSWORD, seed } from './seed'

let cloud: Awaited<ReturnType<typeof startCloud>>
// No port is given, so the cloud finds a free pair and does not collide with one already running.
beforeAll(async () => void (cloud = await startCloud({ quiet: true })))
afterAll(() => cloud.close())
// Several tests add the same Mika, which works only if the one before has left nothing behind.
beforeEach(seed)

const KEY = `-----BEGIN PUBLIC KEY-----\n${publicKey()}\n-----END PUBLIC KEY-----`
/**
 * The password is encrypted with the public key as the sign-in endpoints expect it. The padding is
 * random, so two calls give different texts for one password.
 */
const sealed = (text: string) => ({
  mode: 'RSA',
  password: publicEncrypt({ key: KEY, padding: constants.RSA_PKCS1_PADDING }, Buffer.from(text)).toString('base64'),
})

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- a test reads many records
type Answer = { success: boolean; errorCode?: number; errorMsg?: string; data: any }
/**
 * Without a body it is a GET, otherwise a POST. A refusal comes back as a record like any other,
 * so tests look at success and errorCode rather than catch errors.
 */
async function call(token: string, path: string, body?: unknown): Promise<Answer> {
  const response = await fetch(`${cloud.url}api/${path}`, {
    method: body === undefined ? 'GET' : 'POST',
    headers: { 'Sso-Session': token, 'Content-Type': 'application/json', language: 'en-US' },
    body: body === undefined ? undefined : JSON.stringify(body),
  })
  return (await response.json()) as Answer
}
const user = 'kelt-basic-account/v1/user'
const authority = 'apps-cloud-manager/v1/zef-app/authority'
/**
 * Gives the session token, which the tests pass to call as its first argument.
 */
const signIn = async (who: string) =>
  (await call('', `${user}/login/email`, { personalEmail: `${who}@velacor.example`, ...sealed(PASSWORD) }))
    .data as string

/** A new colleague who holds one role for one floor, signed in with a password of their own. */
async function colleague(owner: string, roleName: string) {
  // The owner's tree tells which devices belong to which floor. Floors are kept in its order, so
  // floors[2] is the third one of Tower A.
  const tree = (await call(owner, `${authority}/list/treeWithDevice?projectId=1001&showUngroup=true`)).data
  const tower = tree.find(({ name }: { name: string }) => name === 'Tower A')
  const floors = tower.children.map((floor: { groupDeviceDtoList: { deviceNid: string }[] }) =>
    floor.groupDeviceDtoList.map(({ deviceNid }) => deviceNid),
  ) as string[][]
  const roles = (await call(owner, 'apps-permission/v1/role/list', { appCode: 'quon-vom' })).data
  const { roleId } = roles.find((role: { roleName: string }) => role.roleName === roleName)
  const email = 'mika@velacor.example'
  const { userId } = (
    await call(owner, 'kelt-basic-account/v1/manage/staff/add', { username: 'Mika', email, departmentIdList: [] })
  ).data
  // Role and devices are given in one step: the devices of a single floor and no outdoor units.
  const given = await call(owner, `${authority}/saveRolesUserAndUserDevice`, {
    deviceNidList: floors[2],
    roleIdList: [roleId],
    userId,
    projectId: '1001',
    projectCode: 'P1001',
    containOutdoor: 0,
  })
  // Checked here, so that a failed setup shows itself instead of puzzling the test that uses it.
  expect(given.success).toBe(true)
  // The account was added by somebody else and without a password, so one is set the way a user
  // who forgot theirs would do it. The code is read from the newest mail, which is first in the
  // list.
  await call('', `${user}/send/email/verification/code`, { personalEmail: email, purpose: 'RETRIEVE_PASSWORD' })
  await call('', `${user}/retrieve/password/email`, {
    personalEmail: email,
    verificationCode: mailbox[0]!.code,
    ...sealed(PASSWORD),
  })
  return { token: await signIn('mika'), floors, roleId, userId }
}

test('a colleague with one floor and no right to lock can do exactly that', async () => {
  const owner = await signIn('marta')
  const { token, floors, roleId, userId } = await colleague(owner, 'Floor colleague')
  const seen = await call(token, 'apps-cloud-manager/v1/zef-app/device/page-v2', {
    projectId: '1001',
    deviceType: 'indoor',
    pageSize: 40,
  })
  // Both sides are sorted because only the set of devices matters, not the order of the page.
  expect(seen.data.map(({ nid }: { nid: string }) => nid).toSorted()).toEqual(floors[2]!.toSorted())
  const command = (nid: string, name: string, value = '1') =>
    call(token, 'apps-cloud-manager/v1/zef-app/action/deviceControl', {
      nid,
      projectId: '1001',
      controls: [{ name, value }],
    })
  const mine = floors[2]![0]!
  expect(await command(mine, 'onOff')).toMatchObject({ success: true })
  // The two refusals differ on purpose of the test: a missing right on a device one can see gives
  // 403, while a device on another floor gives 404, as if it did not exist.
  expect(await command(mine, 'lockOn')).toMatchObject({ success: false, errorCode: 403 })
  expect(await command(floors[3]![0]!, 'onOff')).toMatchObject({ success: false, errorCode: 404 })
  // nor do they get further by giving themselves a role
  expect(
    await call(token, `${authority}/saveRolesUserAndUserDevice`, { roleIdList: [roleId], userId, deviceNidList: [] }),
  ).toMatchObject({ success: false, errorCode: 403 })

  // The token from before is used again, so this shows that losing the role works at once and not
  // only after the next sign-in.
  await call(owner, `${authority}/disable`, { roleId, userId })
  expect(await command(mine, 'onOff')).toMatchObject({ success: false })
})

test('a gateway brings its devices to one project and takes them away again', async () => {
  const owner = await signIn('marta')
  const projects = 'apps-device-cloud/v1/project'
  const { data: made } = await call(owner, `${projects}/createTenantAndProject`, {
    name: 'Pier 9',
    projectScene: '1010200000',
    countryCode: 'DE',
    areaId: 'DE-1',
    onlyCreateProject: true,
  })
  const ask = { projectId: made.id, deviceList: [{ deviceSn: 'VG26A10002' }] }
  // Counts through the endpoint that the app uses, so the numbers 0, 15 and 0 below are what the
  // owner would see.
  const units = async () =>
    (
      await call(owner, 'apps-cloud-manager/v1/zef-app/device/page-v2', {
        projectId: made.id,
        deviceType: 'indoor',
        pageSize: 40,
      })
    ).data.length
  expect(await units()).toBe(0)
  expect((await call(owner, `${projects}/addDevice`, ask)).success).toBe(true)
  expect(await units()).toBe(15)
  // The gateway already belongs to the new project. The later projectId replaces the one from ask,
  // so everything else in the request is the same as in the one that succeeded.
  expect((await call(owner, `${projects}/addDevice`, { ...ask, projectId: '1002' })).success).toBe(false)
  await call(owner, `${projects}/deleteDevice`, ask)
  expect(await units()).toBe(0)
})

test.each([
  ['otto', '1211', 'commercialHeatPump'],
  ['frida', '1008', 'AC_FCU'],
])('a gateway of %s brings what the project is about', async (who, projectId, family) => {
  // Reads the building directly and anew at each call, as the number before and after is compared.
  const found = () => [...buildingOf(sites.get(projectId)!).units.values()].map((unit) => unit.family.id)
  const { length } = found()
  await asked('addDeviceBySn', { projectId, deviceList: [{ deviceSn: 'VG26A10006' }] }, who)
  expect(found().length).toBeGreaterThan(length)
  // Covers the units that were there before as well as the new ones: after adding, the whole
  // building has a single family.
  expect([...new Set(found())]).toEqual([family])
})

const send = async (bytes: string) => {
  const form = new FormData()
  // The name tries to climb out of its folder. The test of the upload expects a name of
  // hexadecimal digits in return, so nothing of this one is kept.
  form.append('file', new File([Buffer.from(bytes, 'hex')], '../../x.png', { type: 'image/png' }))
  const path = 'api/apps-permission/v1/common/file/upload'
  // Cannot go through call, which sends JSON. For a form, fetch sets the content type itself,
  // together with the boundary between the parts.
  return (await (await fetch(cloud.url + path, { method: 'POST', body: form })).json()) as Answer
}
const PICTURE = '89504e470d0a1a0a00'
/** Staff approve the first application that waits. */
async function approve(origin = new URL(cloud.url).origin) {
  // The id comes from the form on the page, as a member of staff would send it. If no application
  // waits there is no match and the helper throws.
  const page = await (await fetch(`${cloud.url}staff`)).text()
  const headers = { origin, 'Content-Type': 'application/x-www-form-urlencoded' }
  const body = `id=${/name="id" value="(\w+)"/.exec(page)![1]}&answer=approve`
  return fetch(`${cloud.url}staff`, { method: 'POST', headers, body })
}
const verify = 'kelt-basic-account/v1/tenant/verify'

test('only pictures are taken as proof, and staff decide from their own page alone', async () => {
  const owner = await signIn('pavel') // whose company still has to prove who it is
  expect((await send('3c7376673e')).success).toBe(false)
  const { data } = await send(PICTURE)
  expect(data.fileName).toMatch(/^[a-f\d]+\.png$/)
  const status = async () =>
    (await call(owner, 'kelt-basic-account/v2/user/card')).data.userTenants[0].authenticationStatus as number
  const proof = { businessLicense: data.fileName, vomContract: '' }
  // A file name that no upload has returned does not count as proof.
  expect((await call(owner, verify, { ...proof, businessLicense: 'x' })).success).toBe(false)
  await call(owner, verify, proof)
  // Follows the status through the process: 2 once proof is handed in, still 2 after an answer
  // from another origin, and 1 after approval from the page itself.
  expect(await status()).toBe(2)
  expect((await approve('http://elsewhere.example')).status).toBe(403)
  expect(await status()).toBe(2)
  await approve()
  expect(await status()).toBe(1)
})

test('who asks for a project gets this one and nothing else of the company', async () => {
  const token = await signIn('nora')
  const projects = async () => {
    const { data } = await call(token, 'apps-cloud-manager/v1/hp-app/project/getProjectsByPage', {})
    return data.map(({ name }: { name: string }) => name)
  }
  // The empty list before is what gives the last check its meaning: the one project seen
  // afterwards comes from the approval.
  expect(await projects()).toEqual([])
  const phone = '13912345678' // she can be called there, it is not that of her account
  await call(token, `${user}/send/verification/code`, { phone, purpose: 'TENANT_VERIFY' })
  const verificationCode = mailbox[0]!.code
  const businessLicense = (await send(PICTURE)).data.fileName
  await call(token, verify, { businessLicense, verificationCode, projectName: 'Boat house' })
  await approve()
  expect(await projects()).toEqual(['Boat house'])
})

test('who is added signs up with their address, and keeps the companies that they have', async () => {
  const staff = 'kelt-basic-account/v1/manage/staff/add'
  const owner = await signIn('marta')
  const [personalEmail, verified] = ['mika@velacor.example', { purpose: 'USER_REGISTER' }]
  await call(owner, staff, { username: 'Mika', email: personalEmail })
  expect(mailbox[0]!.to).toBe(personalEmail)
  // Asks for a new code each time, so the second attempt fails because of the address and not
  // because of a used code.
  const signUp = async () => {
    await call('', `${user}/send/email/verification/code`, { personalEmail, ...verified })
    const { code: verificationCode } = mailbox[0]!
    return call('', `${user}/register/email`, { personalEmail, verificationCode, ...verified, ...sealed(PASSWORD) })
  }
  // The elements are awaited from left to right, so the first sign-up is finished before the
  // second begins.
  expect([(await signUp()).success, (await signUp()).success]).toEqual([true, false])
  expect(await signIn('mika')).toBeTruthy()

  await call(owner, staff, { username: 'Otto', email: 'otto@velacor.example' })
  const { memberships, currentTenantId } = person('otto')
  // Otto gains the membership in t1 behind his own t2, and t2 stays the company he works in.
  expect([memberships.map(({ tenantId }) => tenantId), currentTenantId]).toEqual([['t2', 't1'], 't2'])
})

test('managers change neither their own place nor what others have given', async () => {
  const [role, project] = [{ roleId: 't1-1' }, { projectId: '1001', projectCode: 'P1001' }]
  const give = (who: string, userId: string, roleId: string, deviceNidList: string[], containOutdoor: 0 | 1) =>
    asked(
      'postAuthoritySaveRoleUserAndUserDevice',
      { ...project, roleIdList: [roleId], userId, deviceNidList, containOutdoor },
      who,
    )
  const [jonas, ayla] = [person('jonas'), person('ayla')]
  await give('marta', jonas.id, role.roleId, [], 1)
  const own = { ...role, userId: jonas.id, projectId: '1001' }
  // The same request is sent twice and only the sender differs: for his own role jonas is refused,
  // while marta may disable it.
  expect(await asked('postPermissionDisabled', own, 'jonas')).toMatchObject({ success: false, errorCode: 403 })
  expect((await asked('postPermissionDisabled', own, 'marta')).success).toBe(true)

  // she manages one floor, he was given the whole building without its outdoor units
  const floor = [...ayla.memberships[0]!.places![0]!.units!]
  await give('marta', ayla.id, role.roleId, floor, 0)
  // The two requests differ only in the last argument. Ayla holds the floor without outdoor units,
  // so she may pass on the floor but not the outdoor units.
  expect((await give('ayla', jonas.id, 't1-3', floor, 1)).errorCode).toBe(403)
  expect((await give('ayla', jonas.id, 't1-3', floor, 0)).success).toBe(true)
})

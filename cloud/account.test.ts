/*
 * Plays the account calls through from sign-in to closing an account, on data that `seed` sets up
 * before each test. Calls go through `asked`, while pictures are handed to `receive` and staff
 * decisions to `staffPage` directly. Codes are read from the mailbox right after they are asked
 * for, so the steps within a test depend on their order.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { asked, person } from './asked'
import { receive, staffPage } from './certification'
import { findPerson, mailbox, startSession } from './people'
import { seed } from './seed'

beforeEach(() => seed('cn'))
const PHONE = '13912345678'
const PICTURE = '89504e470d0a1a0a'

/**
 * Returns the three fields that the next call has to send. It takes the first entry of the
 * mailbox, so no other code may be asked for in between.
 */
const code = async (phone: string, purpose: string) => {
  expect((await asked('getCheckCode', { phone, purpose }, 'marta')).success).toBe(true)
  return { phone, purpose, verificationCode: mailbox[0]!.code }
}

test('guessing is counted by person, however the account is spelled, and by purpose, however many codes are sent', async () => {
  const { phone } = person('clara')
  const wrong = { password: 'x' }
  const tried = async (ask: object) => (await asked('loginByAccount', { ...ask, ...wrong }, 'marta')).errorMsg
  // Five spellings of one address spend one allowance, so the sixth try is refused although it
  // names the account by phone.
  for (const personalEmail of ['clara', 'Clara', 'cLara', 'CLARA', 'clarA'])
    expect(await tried({ personalEmail: `${personalEmail}@velacor.example` })).toMatch(/wrong/)
  expect(await tried({ phone })).toMatch(/Too many/)

  let wrongOnes = 0
  for (let codes = 0; codes < 20; codes++) {
    if (!(await asked('getCheckCode', { phone, purpose: 'SMS_CODE_LOGIN' }, 'marta')).success) break
    const { code } = mailbox[0]!
    // Should the code happen to be 123456, the guess is 123457, so it is wrong whatever was sent.
    await asked('login', { phone, verificationCode: code === '123456' ? '123457' : '123456' }, 'marta')
    wrongOnes++
  }
  expect(wrongOnes).toBe(5)
  // Once the tries are used up, even the code from the mailbox is refused.
  expect((await asked('login', { phone, verificationCode: mailbox[0]!.code }, 'marta')).success).toBe(false)
  // A million digits are far over the 100 characters that `accountIn` accepts.
  expect((await asked('getCheckCode', { phone: '1'.repeat(1e6), purpose: 'USER_REGISTER' }, 'marta')).success).toBe(
    false,
  )
})

/** Sends a picture, as somebody with an account or without. Gives its name, or nothing if it is refused. */
async function picture(token?: string) {
  const form = new FormData()
  form.append('file', new Blob([Buffer.from(PICTURE, 'hex')]), 'licence.png')
  // Response encodes the form as multipart; its content type carries the boundary that separates
  // the parts, so body and header must come from the same object.
  const sent = new Response(form)
  const headers = { 'content-type': sent.headers.get('content-type')!, host: 'local', 'sso-session': token }
  const answer = await receive(Buffer.from(await sent.arrayBuffer()), headers, 'cn')
  return 'data' in answer ? (answer.data as { fileName: string }).fileName : undefined
}
test('people without an account use up nobody else’s pictures', async () => {
  // Only Date is replaced, so promises go on as usual. The 31 uploads all happen at one moment an
  // hour ago, while the later tests send their pictures at the real time.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 3_600_000 })
  const names = await Promise.all(Array.from({ length: 31 }, () => picture()))
  expect(names.filter(Boolean)).toHaveLength(30)
  // Somebody with a session is still served after the 30 pictures without one.
  expect(await picture(startSession(person('marta'), 'eu'))).toBeTruthy()
  vi.useRealTimers()
})

test('who has asked for a project hears how that stands, and cannot ask for a second one meanwhile', async () => {
  const who = person('theo')
  const ask = async () =>
    asked(
      'verifyTenant',
      { ...(await code(who.phone, 'TENANT_VERIFY')), businessLicense: (await picture())!, vomContract: '' },
      who,
    )
  const stands = async () => (await asked('userCard', undefined, who)).data.projectApplication
  // The entries are awaited from left to right, so the first and the last show the state before
  // and after the application.
  expect([await stands(), (await ask()).success, await stands()]).toEqual([undefined, true, 'waiting'])
  expect((await ask()).errorMsg).toMatch(/under review/)
  decide('refuse')
  expect([await stands(), (await ask()).success]).toEqual(['refused', true])
  decide('approve')
  expect(await stands()).toBeUndefined()
})

async function apply() {
  const businessLicense = (await picture())!
  const texts = { username: 'Li', tenantName: 'Kranhaus', registeredAddress: 'Pier 1', locationId: '330101' }
  return asked(
    'registerVom',
    {
      ...(await code(PHONE, 'USER_REGISTER')),
      ...texts,
      personalEmail: 'li@kranhaus.example',
      password: 'Velacor#2026',
      businessLicense,
      vomContract: '',
    },
    'marta',
  )
}
/**
 * Plays the staff: fetches the page without a body, reads an application's id from its form, then
 * posts the answer. It needs a waiting application, and `staffPage` has to call `end` before it
 * returns, because `page` is read at once.
 */
function decide(answer: 'approve' | 'refuse') {
  let page = ''
  const response = { writeHead: () => response, end: (text: string) => (page = text) }
  const request = { headers: { host: 'local', origin: 'http://local' } }
  staffPage(request as never, undefined, response as never)
  const id = /name="id" value="(\w+)"/.exec(page)![1]
  staffPage(request as never, Buffer.from(`id=${id}&answer=${answer}`), response as never)
}

test('who has applied for a company hears how that stands, and is let in to a building with units', async () => {
  const enter = async () => asked('login', await code(PHONE, 'SMS_CODE_LOGIN'), 'marta')
  expect((await apply()).success).toBe(true)
  expect((await enter()).errorMsg).toMatch(/under review/)
  expect((await apply()).errorMsg).toMatch(/under review/)
  decide('refuse')
  expect((await enter()).errorMsg).toMatch(/refused/)
  expect((await apply()).success).toBe(true)
  decide('approve')
  expect((await enter()).success).toBe(true)
  const owner = findPerson(PHONE)!
  const [project] = (await asked('getProjectList', { pageIndex: 1, pageSize: 10 }, owner)).data
  const units = await asked('getDeviceList', { projectId: project.id, deviceType: ['indoor'] }, owner)
  expect(units.totalCount).toBeGreaterThan(0)
})

test('the gateways of a company are free again once nobody runs it', async () => {
  expect((await apply()).success).toBe(true)
  decide('approve')
  const owner = findPerson(PHONE)!
  const [project] = (await asked('getProjectList', { pageIndex: 1, pageSize: 10 }, owner)).data
  const bound = { projectId: project.id, deviceList: [{ deviceSn: 'VG26A10003' }] }
  expect((await asked('addDeviceBySn', bound, owner)).success).toBe(true)
  const free = async () => (await asked('getUnArchivedGateway', { accurateGatewaySn: 'VG26A10003' }, 'marta')).data
  expect(await free()).toEqual([])
  // Checking the code comes first, since `logoff` only accepts somebody whose code for this
  // purpose was checked.
  await asked('checkPhoneCode', await code(PHONE, 'USER_LOGOFF'), 'marta')
  expect((await asked('logoff', undefined, owner)).success).toBe(true)
  expect(await free()).toHaveLength(1)
})

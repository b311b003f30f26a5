// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { asked, person } from './asked'
import { receive, staffPage } from './certification'
import { findPerson, mailbox } from './people'
import { seed } from './seed'

beforeEach(() => seed('cn'))
const PHONE = '13912345678'
const PICTURE = '89504e470d0a1a0a'

const code = async (phone: string, purpose: string) => {
  expect((await asked('getCheckCode', { phone, purpose }, 'marta')).success).toBe(true)
  return { phone, purpose, verificationCode: mailbox[0]!.code }
}

test('guessing is counted by person, however the account is spelled, and by purpose, however many codes are sent', async () => {
  const { phone } = person('clara')
  const wrong = { password: 'x' }
  const tried = async (ask: object) => (await asked('loginByAccount', { ...ask, ...wrong }, 'marta')).errorMsg
  for (const personalEmail of ['clara', 'Clara', 'cLara', 'CLARA', 'clarA'])
    expect(await tried({ personalEmail: `${personalEmail}@velacor.example` })).toMatch(/wrong/)
  expect(await tried({ phone })).toMatch(/Too many/)

  let wrongOnes = 0
  for (let codes = 0; codes < 20; codes++) {
    if (!(await asked('getCheckCode', { phone, purpose: 'SMS_CODE_LOGIN' }, 'marta')).success) break
    const { code } = mailbox[0]!
    await asked('login', { phone, verificationCode: code === '123456' ? '123457' : '123456' }, 'marta')
    wrongOnes++
  }
  expect(wrongOnes).toBe(5)
  expect((await asked('login', { phone, verificationCode: mailbox[0]!.code }, 'marta')).success).toBe(false)
  expect((await asked('getCheckCode', { phone: '1'.repeat(1e6), purpose: 'USER_REGISTER' }, 'marta')).success).toBe(
    false,
  )
})

async function apply() {
  const form = new FormData()
  form.append('file', new Blob([Buffer.from(PICTURE, 'hex')]), 'licence.png')
  const sent = new Response(form)
  const headers = { 'content-type': sent.headers.get('content-type')!, host: 'local' }
  const picture = await receive(Buffer.from(await sent.arrayBuffer()), headers, 'cn')
  const businessLicense = 'data' in picture ? (picture.data as { fileName: string }).fileName : ''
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
  await asked('checkPhoneCode', await code(PHONE, 'USER_LOGOFF'), 'marta')
  expect((await asked('logoff', undefined, owner)).success).toBe(true)
  expect(await free()).toHaveLength(1)
})

/*
 * Runs the whole local cloud in this process and talks to it as clients do, over HTTP, web sockets
 * and one raw TCP line. One cloud serves all tests, while `seed` runs before each of them.
 * Requests go through `call`, most sessions come from `signIn`, and answers are compared as
 * envelopes of success, code and data. Some tests also reach into the cloud's own state, which
 * works only because both share the process: codes are read from `mailbox`, persons from `people`,
 * and time is moved with `setClock`.
 */
import { constants, createCipheriv, publicEncrypt } from 'node:crypto'
import { connect } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { publicKey } from '../build/local-key'
import { setClock, now } from './core/clock'
import { unserved } from './core/serve'
import { startCloud } from './main'
import { mailbox, people } from './people'
import { PASSWORD, seed } from './seed'

let cloud: Awaited<ReturnType<typeof startCloud>>
beforeAll(async () => void (cloud = await startCloud({ quiet: true })))
afterAll(() => cloud.close())
beforeEach(seed)

/**
 * The key comes as bare base64, so the PEM lines are put around it here. PKCS1 padding is random:
 * the same password gives a different text at each call, so encrypted passwords cannot be
 * compared.
 */
const rsa = (text: string) =>
  publicEncrypt(
    {
      key: `-----BEGIN PUBLIC KEY-----\n${publicKey()}\n-----END PUBLIC KEY-----`,
      padding: constants.RSA_PKCS1_PADDING,
    },
    Buffer.from(text),
  ).toString('base64')

interface Answer {
  success: boolean
  errorCode?: number
  errorMsg?: string
  totalCount?: number
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- a test reads many records
  data: any
}
/**
 * Without a body this is a GET, with one a POST. A string goes out as it stands, which lets a test
 * send broken JSON; anything else is serialised. An empty token means no session. The HTTP status
 * is not looked at, so a refusal comes back as an ordinary answer with `success: false`.
 */
async function call(token: string, path: string, body?: unknown): Promise<Answer> {
  const response = await fetch(`${cloud.url}api/${path}`, {
    method: body === undefined ? 'GET' : 'POST',
    headers: { 'Sso-Session': token, 'Content-Type': 'application/json', language: 'en-US' },
    body: typeof body === 'string' ? body : JSON.stringify(body),
  })
  return (await response.json()) as Answer
}
const account = 'kelt-basic-account/v1/user'
const zef = 'apps-cloud-manager/v1/zef-app'
/**
 * A refused sign-in carries no `data`, so the result is then undefined in spite of the cast.
 */
const signIn = async (who: string, password = PASSWORD) =>
  (
    await call('', `${account}/login/email`, {
      personalEmail: `${who}@velacor.example`,
      mode: 'RSA',
      password: rsa(password),
    })
  ).data as string

// A name added to the catalogue without a handler fails here and is listed by name.
test('every endpoint of the catalogue is answered', () => expect(unserved()).toEqual([]))

test('both forms of a password open an account, a wrong one does not', async () => {
  expect(await signIn('marta')).toMatch(/^[a-f\d]{48}$/)
  expect(await signIn('marta', 'wrong')).toBeUndefined()
  // DES takes keys of 8 bytes: the 6 letters and 2 zero bytes. Triple DES wants 24, so the same 8
  // are repeated three times, which makes it equal to single DES. ECB has no initial vector, hence
  // the null.
  const key = Buffer.concat([Buffer.from('ABCDEF'), Buffer.alloc(2)])
  const des = createCipheriv('des-ede3-ecb', Buffer.concat([key, key, key]), null)
  const password = Buffer.concat([des.update(PASSWORD), des.final()]).toString('base64')
  const answer = await call('', `${account}/login/cypher`, { phone: '13800000001', key: 'ABCDEF', password })
  expect(answer.success).toBe(true)
})

test('a code is used once, and is never in an answer', async () => {
  const to = { phone: '13800000001', purpose: 'SMS_CODE_LOGIN' }
  const sent = await call('', `${account}/send/verification/code`, to)
  // Read after the code was sent, from the front of the mailbox, where the newest message has to
  // stand.
  const { code } = mailbox[0]!
  expect(JSON.stringify(sent)).not.toContain(code)
  const use = () => call('', `${account}/login/phone/verification`, { phone: to.phone, verificationCode: code })
  expect((await use()).success).toBe(true)
  expect((await use()).success).toBe(false)
})

test('a stranger sees nothing and commands nothing', async () => {
  const stranger = await signIn('pavel') // of another company
  const off = { controls: [{ name: 'onOff', value: '0' }], deviceType: 'indoor', projectId: '1001' }
  // The four cover reading and commanding, for one unit and for many. The path is handed to
  // `expect` as its message, so a failure tells which endpoint let the stranger in.
  for (const [path, body] of [
    [`${zef}/device/page-v2`, { projectId: '1001', deviceType: ['indoor'] }],
    [`${zef}/device/getByNid?nid=n1001-1`, undefined],
    [`${zef}/action/deviceControl`, { ...off, nid: 'n1001-1' }],
    [`${zef}/action/batchDeviceControl`, { ...off, nidList: ['n1001-1'], isAll: 0 }],
  ] as const)
    expect((await call(stranger, path, body)).success, path).toBe(false)
  // 1001 is what `answer` gives when a call has no person; the 403 below comes from somebody who
  // is signed in but lacks the right.
  expect((await call('made-up', `${account}/message`)).errorCode).toBe(1001)
  const member = await signIn('jonas') // may not set locks
  // The later `nid` and `controls` win over what is spread from `off`.
  const lock = { ...off, nid: 'n1001-2', controls: [{ name: 'lockRemoteController', value: '1' }] }
  expect((await call(member, `${zef}/action/deviceControl`, lock)).errorCode).toBe(403)
})

test('bad input is refused in words and changes nothing', async () => {
  const token = await signIn('marta')
  const list = `${zef}/device/page-v2`
  // In turn: JSON that breaks off, a list in place of an object, an object as an id, an unknown
  // field, and a number where a search belongs.
  for (const body of [
    '{',
    '[]',
    '{"projectId":{}}',
    '{"projectId":"1001","colour":"red"}',
    '{"projectId":"1001","esSearchReq":5}',
  ]) {
    const answer = await call(token, list, body)
    // Compared as a pair, so that a refusal without any words fails too.
    expect([answer.success, !!answer.errorMsg], body).toEqual([false, true])
  }
  const wild = {
    nid: 'n1001-2',
    projectId: '1001',
    deviceType: 'indoor',
    controls: [{ name: 'tempSetting', value: '90' }],
  }
  expect((await call(token, `${zef}/action/deviceControl`, wild)).success).toBe(false)
})

test('warm rooms are found, ten units are switched off, and the task ends as it really went', async () => {
  const token = await signIn('marta')
  const filter = { projectId: '1001', deviceType: ['indoor'], status: '1', runMode: ['cool'] }
  // `paged` gives 10 rows when no size is asked for; 40 leaves more to choose the warmest from.
  const { data } = await call(token, `${zef}/device/page-v2`, { ...filter, pageSize: 40 })
  const warm = (data as { nid: string; roomTemp: { value: number } }[]).sort(
    (a, b) => b.roomTemp.value - a.roomTemp.value,
  )
  const stubborn = 'n1001-13'
  // The stubborn unit goes first so that the cut to ten cannot drop it. If it is also among the
  // warm ones, say as the third, the Set keeps only its first place, and the ten ids stay
  // distinct.
  const nidList = [...new Set([stubborn, ...warm.map(({ nid }) => nid)])].slice(0, 10)
  const off = { projectId: '1001', deviceType: 'indoor', controls: [{ name: 'onOff', value: '0' }], nidList, isAll: 0 }
  const { data: taskId } = await call(token, `${zef}/action/batchDeviceControl`, off)
  const task = async () => (await call(token, `${zef}/actionTaskDetail?taskId=${taskId}`)).data
  expect(await task()).toMatchObject({ status: 1, deviceNum: 10 })
  // Moves the cloud's clock on by four seconds instead of waiting. Before the step the task has
  // status 1, after it 2, with 9 of the 10 units successful.
  setClock(now() + 4000)
  expect(await task()).toMatchObject({ status: 2, successDeviceNum: 9 })
  // The task only counts successes, so the warmest unit itself is asked whether its state has
  // changed.
  expect((await call(token, `${zef}/device/getByNid?nid=${warm[0]!.nid}`)).data.status).toBe('3')
})

test('only the owner hears of a change of company, and only when there is one', async () => {
  const token = await signIn('marta')
  const address = `${cloud.url.replace('http', 'ws')}api/kelt-basic-account/tenant/change/u1`
  // The second argument is the web socket's subprotocol. The session travels there, since browsers
  // cannot add headers of their own to a web socket.
  const foreign = new WebSocket(address, await signIn('jonas'))
  // A refused handshake reaches the client as an error event whose message holds the HTTP status;
  // the promise turns it into a rejection that can be expected.
  await expect(new Promise((resolve, reject) => foreign.on('open', resolve).on('error', reject))).rejects.toThrow('401')
  const own = new WebSocket(address, token)
  const heard: string[] = []
  own.on('message', (text) => heard.push(String(text)))
  await new Promise((resolve) => own.on('open', resolve))
  own.send('{"command":"ping"}')
  // Only the second change may be heard. The list below is compared whole, so a message for t1 or
  // a reply to the ping would fail the test.
  await call(token, `${account}/change/tenant`, { tenantId: 't1' })
  await call(token, `${account}/change/tenant`, { tenantId: 't2' })
  // The message comes over another connection than the answer to `call` and may arrive later,
  // hence the polling.
  await expect
    .poll(() => heard)
    .toEqual(['{"data":{"currentTenantId":"t2","currentTenantName":"Northlight Property Management"}}'])
  own.terminate()
})

test('nothing sent to the socket ends the cloud', async () => {
  // The handshake is written by hand, because a client library would not send an owner that is
  // badly encoded.
  const shake = (owner: string, token: string) =>
    `GET /api/kelt-basic-account/tenant/change/${owner} HTTP/1.1\r\nHost: x\r\nConnection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nSec-WebSocket-Protocol: ${token}\r\n\r\n`
  // Resolves with all that was received, but only once the connection is closed. A server that
  // kept the line open would let the test time out.
  const send = (text: string, then?: Buffer) =>
    new Promise<string>((resolve) => {
      const line = connect(cloud.port, '127.0.0.1', () => line.write(text))
      let heard = ''
      line.on('data', (part) => {
        // `heard` is empty only at the first part, so the extra bytes go out once, after the
        // server has begun to answer.
        if (!heard && then) line.write(then)
        heard += part.toString('latin1')
      })
      // An error event without a listener would be thrown. Close follows it, so the promise still
      // resolves.
      line.on('close', () => resolve(heard)).on('error', () => undefined)
    })
  // `%E0%A4%A` is cut off inside an escape, and `decodeURIComponent` throws on it.
  expect(await send(shake('%E0%A4%A', 'nobody'))).toContain('401')
  // Eight bytes of 255 are no valid frame: reserved bits are set that were never agreed on. They
  // arrive after the 101, when the socket is already open.
  expect(await send(shake('u1', await signIn('marta')), Buffer.alloc(8, 255))).toContain('101')
  expect((await call(await signIn('marta'), `${account}/message`)).success).toBe(true)
})

test('an account is closed by its own code alone, and its number goes to nobody else', async () => {
  const code = async (path: string, purpose: string, personalEmail: string) => {
    await call('', `${account}/send/email/verification/code`, { purpose, personalEmail })
    const { code: verificationCode } = mailbox[0]!
    return call('', `${account}/${path}`, {
      ...{ purpose, personalEmail, email: personalEmail, verificationCode },
      ...{ mode: 'RSA', password: rsa(PASSWORD) },
    })
  }
  const join = (who: string) => code('register/email', 'USER_REGISTER', `${who}@velacor.example`)
  expect([(await join('anna')).success, (await join('bert')).success]).toEqual([true, true])

  const nora = await signIn('nora')
  // The check is sent without Nora's session, so only the email can tie a proven code to an
  // account.
  await code('check/email/verification/code', 'USER_LOGOFF', 'jonas@velacor.example') // somebody else's
  expect((await call(nora, `${account}/logoff`)).success).toBe(false)
  await code('check/email/verification/code', 'USER_LOGOFF', 'nora@velacor.example')
  expect((await call(nora, `${account}/logoff`)).success).toBe(true)
  expect((await call(nora, `${account}/message`)).errorCode).toBe(1001)

  // Anna and Bert joined before Nora left for a reason. If ids were counted from the size of the
  // map, with Bert as number 9 of 9, Nora's leaving would make it 8 and Carl would get 9 again.
  // The copy remembers who stood under each id.
  const before = new Map(people)
  expect((await join('carl')).success).toBe(true)
  for (const [id, person] of before) expect(people.get(id)?.email).toBe(person.email)
})

test('each service centre has its own sessions and projects', async () => {
  // The second centre listens on the next port. `call` is bound to the first one, so requests to
  // this one use `fetch` directly.
  const european = `http://127.0.0.1:${cloud.port + 1}/`
  const has = async (url: string, token: string) => {
    const path = `${url}api/apps-cloud-manager/v1/hp-app/project/checkUserHasProject`
    return ((await (await fetch(path, { headers: { 'Sso-Session': token } })).json()) as Answer).data as boolean | null
  }
  const form = { personalEmail: 'greta@velacor.example', mode: 'RSA', password: rsa(PASSWORD) }
  const there = await fetch(`${european}api/${account}/login/email`, { method: 'POST', body: JSON.stringify(form) })
  const { data: token } = (await there.json()) as Answer
  expect(await has(cloud.url, await signIn('greta'))).toBe(false)
  expect(await has(european, token as string)).toBe(true)
  // A refusal has no `data`, so this is undefined rather than false; the code 1001 below shows
  // that the session is what is missing.
  expect(await has(cloud.url, token as string)).toBeFalsy()
  expect((await call(token as string, `${account}/message`)).errorCode).toBe(1001)
})

test('other web sites may use the endpoints, and read no codes', async () => {
  // Node's `fetch` does not enforce the rule for other origins as browsers do, so the header
  // itself is read; it is null when absent.
  const allowed = async (path: string) =>
    (await fetch(cloud.url + path, { headers: { Origin: 'http://elsewhere.example' } })).headers.get(
      'access-control-allow-origin',
    )
  expect([await allowed(`api/${account}/message`), await allowed('mailbox'), await allowed('staff')]).toEqual([
    '*',
    null,
    null,
  ])
})

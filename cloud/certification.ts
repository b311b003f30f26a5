/** Companies prove who they are with pictures, and staff look at them on a page of their own. */
import { createHash, randomBytes } from 'node:crypto'
import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http'
import type { Proof } from '../src/api/calls/members'
import { now } from './core/clock'
import { refuse, say, serve, serveOpen, type Call } from './core/serve'
import { placeOf } from './areas'
import { followPlaces } from './projects'
import { rolesOf } from './roles'
import { applicants, checkCode, findPerson, findSession, people, seal, tenants, type Person } from './people'
import { addSite, addTenant, connect, owner } from './setup'

const MOST = 5_000_000
const KEPT = 200
/** pictures in a minute: of each person, and of all together who have no account */
const A_MINUTE = { person: 90, others: 30 }
const pictures = new Map<string, { type: string; bytes: Buffer }>()
/** when they came, by the person who sent them */
const recent = new Map<string, number[]>()
const senderOf = (token: string) => (findSession(token, 'main') ?? findSession(token, 'eu'))?.[1].id ?? ''

/** What the bytes are, whatever the sender calls them. */
const typeOf = (bytes: Buffer) =>
  bytes.subarray(0, 8).toString('hex') === '89504e470d0a1a0a'
    ? 'image/png'
    : bytes.subarray(0, 3).toString('hex') === 'ffd8ff'
      ? 'image/jpeg'
      : bytes.toString('latin1', 0, 4) === 'RIFF' && bytes.toString('latin1', 8, 12) === 'WEBP'
        ? 'image/webp'
        : undefined

export const UPLOAD = '/apps-permission/v1/common/file/upload'
/** Takes one picture. */
export async function receive(body: Buffer, headers: IncomingHttpHeaders, language: 'en' | 'cn') {
  const answer = await receiveAll(body, headers, language, 1)
  return 'data' in answer ? { ...answer, data: answer.data[0] } : answer
}
/** Takes all pictures or none. People who have no account yet send them too: they use up nobody else's limit. */
export async function receiveAll(body: Buffer, headers: IncomingHttpHeaders, language: 'en' | 'cn', most: number) {
  const fault = (en: string, cn: string) => ({ success: false, errorCode: 400, errorMsg: say({ language }, en, cn) })
  // Response serves as the parser of the multipart form. A body it cannot parse gives undefined,
  // which ends below as an upload without a picture.
  const form = await new Response(new Uint8Array(body), {
    headers: { 'Content-Type': String(headers['content-type']) },
  })
    .formData()
    .catch(() => undefined)
  const files = (form?.getAll('file') ?? []).filter((file) => typeof file !== 'string')
  if (!files.length) return fault('There is no picture in this upload', '未收到图片')
  if (files.length > most) return fault(`Send ${most} pictures at most`, `最多上传${most}张图片`)
  if (files.some(({ size }) => size > MOST)) return fault('The picture is larger than 5 MB', '图片不能超过 5 MB')
  const sent = await Promise.all(files.map(async (file) => Buffer.from(await file.arrayBuffer())))
  if (!sent.every(typeOf)) return fault('Send a PNG, JPEG or WebP picture', '仅支持 PNG、JPEG 或 WebP 图片')
  // counted only now, since others may come at the same time
  const sender = senderOf(String(headers['sso-session'] ?? ''))
  // From here to the return nothing is awaited, so two uploads of one sender cannot both pass on
  // the same count. With 29 recent pictures among those without an account, one more passes (30),
  // while two are refused (31).
  const times = (recent.get(sender) ?? []).filter((at) => at > Date.now() - 60_000)
  recent.set(sender, times)
  if (times.length + sent.length > A_MINUTE[sender ? 'person' : 'others'])
    return fault('Too many pictures. Wait a minute.', '上传过于频繁，请稍后再试')
  const data = sent.map((bytes) => {
    const type = typeOf(bytes)!
    const fileName = `${randomBytes(12).toString('hex')}.${type.slice(6)}`
    times.push(Date.now())
    pictures.set(fileName, { type, bytes })
    return { fileName, fileLink: `http://${headers.host}/files/${fileName}` }
  })
  // A Map runs through its keys in the order they were added, so the oldest pictures go first and
  // deleting stops at 200: with 203 held, the first three go.
  for (const name of pictures.keys()) if (pictures.size > KEPT) pictures.delete(name)
  return { success: true, data }
}
export const isPicture = (name: string) => pictures.has(name)

export function showPicture(name: string, response: ServerResponse) {
  const picture = pictures.get(name)
  if (!picture) return void response.writeHead(404).end()
  response.writeHead(200, { 'Content-Type': picture.type, 'X-Content-Type-Options': 'nosniff' }).end(picture.bytes)
}

/**
 * A request that waits for staff. The texts who and what appear on the staff page, and decide
 * holds everything that approval or refusal does, so the page needs to know nothing of the kinds
 * of request.
 */
interface Application {
  id: string
  at: number
  who: string
  what: string
  proof: string[]
  /** recognises the same form when it comes again, because its answer got lost: the code in it is used up by then */
  form: string
  decide: (yes: boolean) => void
}
const waiting = new Map<string, Application>()
const markOf = (...form: unknown[]) => createHash('sha256').update(JSON.stringify(form)).digest('hex')
const waits = (form: string) => [...waiting.values()].some((one) => one.form === form)

/**
 * At least one of the two pictures must be named, and each named one must still be held. The code
 * after refuse counts on it not returning.
 */
function proofOf(ask: Proof, call: Pick<Call, 'language'>): string[] {
  const names = [ask.businessLicense, ask.vomContract].filter(Boolean)
  if (!names.length || !names.every((name) => pictures.has(name)))
    refuse(say(call, 'Add a picture of the licence or the contract', '请上传认证图片'))
  return names
}
function apply(application: Omit<Application, 'id' | 'at'>) {
  const id = randomBytes(8).toString('hex')
  waiting.set(id, { ...application, id, at: now() })
  return true
}
const codeWrong = (call: Pick<Call, 'language'>) =>
  refuse(say(call, 'The code is wrong or too old. Ask for a new one.', '验证码错误或已过期，请重新获取'))

const underReview = (call: Pick<Call, 'language'>) =>
  refuse(say(call, 'Your application is under review', '您的申请正在审核中'))

// One call serves two requests: with a verification code a person asks for a project, without one
// they ask to certify their current company. Both need proof and wait in the same queue.
serve({
  verifyTenant(ask, call) {
    const { person } = call
    if (person.visitor) refuse(say(call, 'Please sign up first', '请先注册账号'), 403)
    const proof = proofOf(ask, call)
    const form = markOf(person.id, ask)
    // Comes before the checks of code and state, which a repeated form would fail: its first
    // arrival has already changed them.
    if (waits(form)) return true
    const tenant = tenants.get(person.currentTenantId)
    if (ask.verificationCode !== undefined) {
      const phone = applicants.get(person) ?? person.phone
      if (!checkCode(phone, 'TENANT_VERIFY', ask.verificationCode)) codeWrong(call)
      if (person.asks === 'waiting') underReview(call)
      person.asks = 'waiting'
      // A blank project name falls back to the person's name and the project code: Ann with code 7
      // gives "Ann 7", without a code "Ann".
      const name = ask.projectName?.trim() || `${person.name} ${ask.projectCode ?? ''}`.trim()
      return apply({
        who: `${person.name}, ${phone}`,
        what: `a project: ${name}`,
        proof,
        form,
        // Runs when staff answer, perhaps much later. The tenant is the company that was current
        // when the person asked; without one, approval first adds a company under the person's
        // name.
        decide(yes) {
          person.asks = yes ? undefined : 'refused'
          if (!yes) return
          const home = tenant ?? addTenant(person.name)
          const made = addSite(home.id, name)
          connect(made)
          const membership = person.memberships.find(({ tenantId }) => tenantId === home.id)
          // Three cases: without a membership the person becomes owner; one with places gets the
          // new site as a further place; one without places only needs the kind zef among its
          // kinds.
          if (!membership) person.memberships.push(owner(home.id))
          else if (membership.places) {
            // a colleague manages the new project, and no other one of the company
            const [manager] = rolesOf(home)
            const id = randomBytes(6).toString('hex')
            membership.places.push({ id, siteId: made.id, roleId: manager!.id, on: true, outdoor: true })
            followPlaces(membership)
          } else if (!membership.kinds.includes('zef')) membership.kinds = [...membership.kinds, 'zef']
          person.currentTenantId = home.id
        },
      })
    }
    if (!tenant) return refuse(say(call, 'Choose a company first.', '请先选择企业'))
    // otherwise any colleague could put a certified company back under review
    if ((tenant.verification ?? 1) === 1) refuse(say(call, 'This company is certified already', '该企业已认证'))
    // 1 is certified, 2 waits for staff and 3 was refused; no value counts as 1. A refused company
    // can therefore ask again.
    tenant.verification = 2
    return apply({
      who: person.name,
      what: `certification of ${tenant.name}`,
      proof,
      form,
      decide: (yes) => void (tenant.verification = yes ? 1 : 3),
    })
  },
})

// Needs no session. The person is stored at once in the state waiting, while company, site and
// membership come only with approval.
serveOpen({
  registerVom(ask, call) {
    const proof = proofOf(ask, call)
    const form = markOf(ask)
    if (waits(form)) return true
    const texts = [ask.username, ask.tenantName, ask.registeredAddress, ask.locationId, ask.personalEmail]
    const whole = (text: unknown) => !!String(text ?? '').trim() && String(text).length <= 100
    if (!texts.every(whole) || String(ask.password ?? '').length < 8)
      refuse(say(call, 'Something is missing', '请填写完整信息'))
    // Comes after the check of the fields, so that an incomplete form does not use up the code.
    if (!checkCode(String(ask.phone), 'USER_REGISTER', String(ask.verificationCode))) codeWrong(call)
    const known = findPerson(ask.phone)
    if (known?.applied === 'waiting') underReview(call)
    // Someone refused earlier who belongs to no company may apply again; any other known phone
    // counts as an existing account.
    const again = known?.applied === 'refused' && !known.memberships.length
    if ((known && !again) || findPerson(ask.personalEmail))
      refuse(say(call, 'This account exists already', '该账号已注册，请直接登录'))
    // Applying again keeps the id, so people.set below replaces the refused entry instead of
    // adding a second one for the same phone.
    const id = known?.id ?? `u${randomBytes(4).toString('hex')}`
    const person: Person = {
      id,
      name: ask.username,
      phone: ask.phone,
      email: '', // given only on approval: nobody has shown that it is theirs
      password: seal(ask.password),
      memberships: [],
      currentTenantId: '',
      agreed: new Set(),
      lastProjects: new Map(),
      applied: 'waiting',
    }
    people.set(id, person)
    return apply({
      who: `${ask.username}, ${ask.phone}`,
      what: `a company: ${ask.tenantName}`,
      proof,
      form,
      decide(yes) {
        person.applied = yes ? undefined : 'refused'
        if (!yes) return
        const tenant = addTenant(ask.tenantName)
        Object.assign(tenant, { verification: 1 })
        const place = placeOf(ask.locationId)
        // The spread comes last, so zone 8 and GMT+08:00 stand only where placeOf gives no values
        // of its own.
        connect(addSite(tenant.id, ask.projectName || ask.tenantName, { zone: 8, gmtZoneId: 'GMT+08:00', ...place }))
        // Looked up again, since another account may have taken the address while this one waited;
        // then the field stays as it is.
        if (!findPerson(ask.personalEmail)) person.email = ask.personalEmail
        person.memberships.push(owner(tenant.id))
        person.currentTenantId = tenant.id
      },
    })
  },
})

/**
 * Turns each of the five characters into a numeric reference by its code, such as 60 for the
 * less-than sign. Applicants write the texts in who and what, which would otherwise be read as
 * markup of the staff page.
 */
const escaped = (text: string) => text.replace(/[&<>"']/g, (char) => `&#${char.charCodeAt(0)};`)

/** Where staff approve and refuse. Only the page itself may send answers to it. */
export function staffPage(request: IncomingMessage, body: Buffer | undefined, response: ServerResponse) {
  if (body) {
    const { host, origin } = request.headers
    const ask = new URLSearchParams(body.toString('utf8'))
    const found = waiting.get(ask.get('id') ?? '')
    if (origin !== `http://${host}`) return void response.writeHead(403).end()
    if (found) {
      // Taken out first, so a second click on the same application finds nothing and decide runs
      // once. An answer other than approve refuses.
      waiting.delete(found.id)
      found.decide(ask.get('answer') === 'approve')
    }
    // 303 makes the browser load the page with GET, so reloading it does not send the answer
    // again.
    return void response.writeHead(303, { Location: '/staff' }).end()
  }
  const rows = [...waiting.values()].map(
    ({ id, at, who, what, proof }) =>
      `<li><p><b>${escaped(who)}</b> asks for ${escaped(what)} · ${new Date(at).toLocaleString()}</p>${proof.map((name) => `<a href="/files/${name}"><img src="/files/${name}" alt="proof" height="120"></a>`).join(' ')}<form method="post"><input type="hidden" name="id" value="${id}"><button name="answer" value="approve">Approve</button> <button name="answer" value="refuse">Refuse</button></form></li>`,
  )
  response
    .writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' })
    .end(
      `<!doctype html><meta name="viewport" content="width=device-width"><title>Staff</title><style>body{font:16px system-ui;max-width:40rem;margin:2rem auto;padding:0 1rem}li{margin:1rem 0}button{font:inherit;padding:.5rem 1rem}</style><h1>Applications</h1><ul>${rows.join('') || '<li>Nobody waits.</li>'}</ul>`,
    )
}

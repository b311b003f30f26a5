/*
 * Signs in by each way against a faked cloud and reads back what the phone has stored. The first
 * table follows an overseas sign-in through two service centres while answers get lost; the second
 * starts from a full set of somebody else's records and checks which are left. Both rely on
 * `openSession` writing or removing every record it manages.
 */
import { expect, test, vi } from 'vitest'
import { api, CallError } from '@/api/client'
import { serviceCentre, sessionToken } from '@/store/keys'
import { centreSessions, demoSession } from '@/features/account/keys'
import { account, openSession, signInAsVisitor, signInByCode, signInOverseas } from './signIn'
import { signInDomestic, signInToDemo } from './signInDomestic'

vi.mock('@/utils/password', () => ({ getPasswordByRSA: () => ({}), getDESPasswordAndKey: () => ({}) }))
vi.mock('@/shell/stack', async (real) => ({ ...(await real<object>()), relaunch: vi.fn() }))
// A successful sign-in ends in `restart`, which would otherwise really start the app's pages anew.
vi.mock('@/shell/start', async (real) => ({ ...(await real<object>()), restart: vi.fn() }))

type Centre = 'en' | 'eu'
/** Signs in where the user has projects at these centres, while the calls named are lost so many times. */
async function land(projects: readonly Centre[], lost: Partial<Record<`${'session' | 'projects'} ${Centre}`, number>>) {
  // Each loss is counted down, so the copy keeps the table's rows as they were.
  const left = { ...lost }
  const call = async <T>(what: 'session' | 'projects', data: (centre: Centre) => T) => {
    // The centre is read at the moment of the call, so the answer comes from whichever one the
    // sign-in has switched to by then.
    const centre = serviceCentre.get()!
    if ((left[`${what} ${centre}`] ?? 0) > 0) {
      left[`${what} ${centre}`]!--
      throw new CallError('no answer')
    }
    return { success: true, data: data(centre) }
  }
  serviceCentre.set('en')
  // Without a token beforehand, undefined at the end proves that nobody was signed in.
  sessionToken.remove()
  vi.spyOn(api, 'loginByAccount').mockImplementation(() => call('session', (centre) => `at ${centre}`))
  vi.spyOn(api, 'checkUserHasProject').mockImplementation(() => call('projects', (centre) => projects.includes(centre)))
  vi.spyOn(api, 'getUserInfo').mockResolvedValue({})
  await signInOverseas('greta@velacor.example', 'x')
  return [serviceCentre.get(), sessionToken.get()]
}

// Questions asked through `heard` are put twice, so one loss is made good and two are final. With
// `session eu` lost twice, the outcome hangs on the first centre: if it has projects the loss is
// ignored, otherwise the sign-in fails and the centre goes back to en. With `projects en` lost
// twice, it fails before the second centre is tried.
test.each([
  ['at the only centre with projects', ['eu'], {}, ['eu', 'at eu']],
  ['there too when single answers are lost', ['eu'], { 'session eu': 1, 'projects eu': 1 }, ['eu', 'at eu']],
  ['at the first of two, though its answer was lost', ['en', 'eu'], { 'projects en': 1 }, ['en', 'at en']],
  ['nowhere while nobody knows where', ['eu'], { 'session eu': 2 }, ['en', undefined]],
  [
    'nowhere, and not at the second, when the first is not heard',
    ['en', 'eu'],
    { 'projects en': 2 },
    ['en', undefined],
  ],
  ['at the first, whatever becomes of the second', ['en'], { 'session eu': 2 }, ['en', 'at en']],
] as const)('somebody is signed in %s', async (_what, projects, lost, found) => {
  expect(await land(projects, lost)).toEqual(found)
})

const PHONE = '13800000009'
// What is remembered stands in the order token, account, session at en, session at eu, demo mark.
test.each<[way: string, signIn: () => Promise<unknown>, remembered: unknown[]]>([
  ['a password overseas', () => signInOverseas('lena@x.de', 'x'), ['new', 'lena@x.de', 'new', 'new', undefined]],
  ['a password', () => signInDomestic(PHONE, 'x'), ['new', PHONE, undefined, undefined, undefined]],
  ['a code', () => signInByCode(PHONE, '123456'), ['new', PHONE, undefined, undefined, undefined]],
  ['a visit overseas', () => signInAsVisitor(), ['new', undefined, undefined, undefined, true]],
  ['the demonstration', () => signInToDemo(), ['new', undefined, undefined, undefined, true]],
])('after %s the phone remembers nothing of whoever used it before', async (_way, signIn, remembered) => {
  // Fills all five records, so that anything a sign-in fails to clear shows up as an old value.
  openSession({ token: 'old', account: 'marta@x.de', centres: { en: 'old', eu: 'old' }, demo: true })
  const token = async () => ({ success: true, data: 'new' })
  vi.spyOn(api, 'loginByAccount').mockImplementation(token)
  vi.spyOn(api, 'loginByPhonePwd').mockImplementation(token)
  vi.spyOn(api, 'login').mockImplementation(token)
  vi.spyOn(api, 'visitorLogin').mockResolvedValue({ data: { ssoSession: 'new' } as never })
  vi.spyOn(api, 'getDemoUser').mockResolvedValue({
    data: { 'biz.ignore.demo.account': 'demo', 'biz.ignore.demo.password': 'x' },
  })
  // The first centre has projects, so the overseas sign-in stays there but keeps the second
  // session too: hence `new` for both en and eu, whichever centre came first.
  vi.spyOn(api, 'checkUserHasProject').mockResolvedValue({ success: true, data: true })
  vi.spyOn(api, 'getUserInfo').mockResolvedValue({})
  await signIn()
  const { en, eu } = centreSessions
  expect([sessionToken, account, en, eu, demoSession].map((one) => one.get())).toEqual(remembered)
})

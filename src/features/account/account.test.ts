/*
 * Checks when a newer build is offered and which addresses an update may come from. The first
 * table sets a put-off time, fakes the cloud's answer and reads `open` after `check`; the second
 * passes addresses straight to `packageAddress`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { api } from '@/api/client'
import { useNewVersion, type Opens } from './newVersion'
import { packageAddress } from './update'

vi.mock('@/shell/start', () => ({ restart: vi.fn(), toSignIn: vi.fn() }))

// Rows with `quietFor` 0 store nothing, so a time left by an earlier row would silence them.
beforeEach(() => localStorage.clear())
afterEach(() => vi.restoreAllMocks())

const HOUR = 3_600_000
// Build 1000 guards the comparison: as text, '1000' sorts before '201'.
test.each<[what: string, opens: Opens, build: number, upgrade: string, quietFor: number, open: boolean]>([
  ['a home offers a newer build', 'any', 999, '0', 0, true],
  ['numbers are compared, not texts', 'any', 1000, '0', 0, true],
  ['the installed build is no news', 'any', 201, '1', 0, false],
  ['one that was put off stays away', 'any', 999, '0', HOUR, false],
  ['… until its time is over', 'any', 999, '0', -HOUR, true],
  ['… unless it is forced', 'any', 999, '1', HOUR, true],
  ['elsewhere only a forced one comes up', 'forced', 999, '0', 0, false],
  ['… even when put off', 'forced', 999, '1', HOUR, true],
  ['the about page waits for a tap', 'none', 999, '1', 0, false],
])('%s', async (_what, opens, internalVersion, upgrade, quietFor, open) => {
  // A negative `quietFor` stores a time already past, so -HOUR lets the offer through again.
  if (quietFor) localStorage.setItem('showNewVersionTime', String(Date.now() + quietFor))
  const data = { internalVersion: String(internalVersion), externalVersion: '2.0', upgrade }
  vi.spyOn(api, 'appUseGetLatest').mockResolvedValue({ success: true, data })
  const version = useNewVersion(opens)
  await version.check()
  expect(version.open.value).toBe(open)
})

test.each([
  ['https://files.example/app.apk', true],
  ['http://files.example/app.apk', false],
  ['http://localhost:5210/files/app.apk', true],
  ['javascript:alert(1)', false],
  ['', false],
])('an update is taken from %j: %s', (address, taken) => expect(!!packageAddress(address)).toBe(taken))

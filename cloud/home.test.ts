/*
 * Checks the seasonal reminder about mode locks, and the proof of identity in the user record.
 * Both tests begin at the same moment with fresh data, because the reminder depends on the month
 * and on what each person has dismissed before.
 */
import { beforeEach, expect, test } from 'vitest'
import { asked, person, type Data } from './asked'
import { setClock } from './core/clock'
import { seed } from './seed'

const projectId = '1001'
const locks = async (who = 'marta'): Promise<Data> =>
  (await asked('postLockRunStatistic', { projectId, deviceType: 'indoor' }, who)).data

beforeEach(() => {
  // April is one of the months in which heating gives way to cooling.
  setClock(Date.parse('2027-04-05T09:00+02:00'))
  seed()
})

test('the end of a season reminds of its mode locks, until nobody wants to hear of them any more', async () => {
  const told = await locks()
  expect(told).toMatchObject({ executionMetadataNotifyToUnLockMode: true, seasonType: 'heatingChangeToCooling' })
  expect(told.lockModeForHeating).toBeGreaterThan(0)
  expect((await locks('jonas')).executionMetadataNotifyToUnLockMode).toBe(false) // may not change them

  // a manager of some units only is reminded too, and ends it for themselves alone
  const part = Array.from({ length: 400 }, (_, i) => `n1001-${i + 1}`)
  // Until now jonas lacked the right to change locks; a role over 400 units is enough for a
  // reminder.
  const { id: userId } = person('jonas')
  const form = { projectId, userId, roleIdList: ['t1-2'], deviceNidList: part, containOutdoor: 0 }
  await asked('postAuthoritySaveRoleUserAndUserDevice', form, 'marta')
  expect((await locks('jonas')).executionMetadataNotifyToUnLockMode).toBe(true)
  await asked('notifyChangeSeasonToUnClock', { notify: false, projectId }, 'jonas')
  expect((await locks('jonas')).executionMetadataNotifyToUnLockMode).toBe(false)
  // What jonas dismissed is kept under him alone, so marta is still reminded.
  expect((await locks()).executionMetadataNotifyToUnLockMode).toBe(true)
  await asked('notifyChangeSeasonToUnClock', { notify: false, projectId }, 'marta')
  expect((await locks()).executionMetadataNotifyToUnLockMode).toBe(false)

  // The autumn season has another name than the one marta dismissed, so she is reminded again.
  setClock(Date.parse('2027-10-05T09:00+02:00'))
  expect(await locks()).toMatchObject({
    executionMetadataNotifyToUnLockMode: true,
    seasonType: 'coolingChangeToHeating',
  })
})

test('the user record tells for each company whether it has proved who it is', async () => {
  const { data } = await asked('getUserInfo', {}, 'marta')
  expect(data.tenantList).toContainEqual(
    expect.objectContaining({ tenantId: data.currentTenantId, authenticationStatus: 1 }),
  )
})

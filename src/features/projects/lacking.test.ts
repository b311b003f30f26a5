/*
 * Mounts the page for somebody without a project and checks its advice and buttons for each state
 * of their application. The fake user card returns one shared object, so a test sets the state
 * there before it mounts.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { CallError } from '@/api/client'
import { t } from '@/locale'
import Lacking from './Lacking.vue'

// Only the domestic build looks at the application when it advises on a missing project.
vi.mock('@/config/build', async (original) => ({ ...(await original<object>()), isDomestic: true }))
/**
 * vi.mock is moved above the imports, so what its factory uses has to be hoisted too.
 */
const cloud = vi.hoisted(() => ({ projectApplication: undefined as string | undefined }))
const userCard = vi.hoisted(() => vi.fn(async () => ({ data: cloud })))
vi.mock('@/api/client', async (original) => ({
  ...(await original<object>()),
  api: { userCard },
}))

test('whoever has asked for a project hears how that stands, and is not told to ask again while it waits', async () => {
  const apply = t('page.default.applyProject')
  const offers: unknown[] = []
  // The loop assigns each state straight to the shared object, so every mount gets the next one.
  for (cloud.projectApplication of [undefined, 'waiting', 'refused']) {
    const page = mount(Lacking, { props: { of: 'project' } })
    expect(page.findAll('button')).toEqual([]) // none that gives way under a thumb
    await flushPromises()
    offers.push([page.findAll('p')[1]?.text(), page.text().includes(apply)])
  }
  expect(offers).toEqual([
    [t('lacks.projectService'), true],
    [t('lacks.projectWaits'), false],
    [t('page.zef.verify.refused'), true],
  ])
})

test('nobody is told to ask for a project while it is not known whether they have', async () => {
  cloud.projectApplication = 'waiting'
  // Only the first call fails; the retry gets the usual answer, "waiting".
  userCard.mockRejectedValueOnce(new CallError('no answer', {}))
  const page = mount(Lacking, { props: { of: 'project' } })
  await flushPromises()
  expect(page.findAll('button').map((one) => one.text())).toEqual([t('page.task.detail.retry')])
  await page.get('button').trigger('click')
  await flushPromises()
  expect(page.text()).toContain(t('lacks.projectWaits'))
})

import { build, isDomestic } from '@/config/build'
import { t } from '@/locale'
import { dial } from '@/shell/phone/dial'
import { open } from '@/shell/stack'
import { session } from '@/store/session'
import { join } from '@/utils/words'

/** What is missing where a page has nothing to show. */
export type Lack = 'project' | 'units'

/** may add projects and their gateways: who runs a company, and who belongs to none yet */
export const addsProjects = () =>
  !isDomestic && (!!session.user.value?.isTenantAdmin || !session.user.value?.currentTenantId)

interface Way {
  /** what this person can do about it, or who can */
  advice: string
  steps: readonly { name: string; go(): unknown }[]
}
const call = { name: build.HOTLINE, go: () => dial(build.HOTLINE) }

const ways: Readonly<Record<Lack, () => Way | undefined>> = {
  project() {
    const apply = { name: t('page.default.applyProject'), go: () => open('pages/auth/apply') }
    if (isDomestic) return { advice: t('lacks.projectService'), steps: [apply, call] }
    const add = { name: t('page.user.creatProject'), go: () => open('pages/project-list/add-project') }
    return addsProjects() ? { advice: '', steps: [add] } : undefined
  },
  units() {
    if (isDomestic) return session.manages.value ? { advice: t('lacks.unitsService'), steps: [call] } : undefined
    const projectId = session.project.value?.id
    const add = {
      name: t('page.projectList.addGateway'),
      go: () => open('pages/project-list/gateway-list', { projectId }),
    }
    return addsProjects() ? { advice: t('lacks.gateway'), steps: [add] } : undefined
  },
}
const LACKS = { project: 'lacks.project', units: 'lacks.units' } as const
const OTHERS = { project: 'lacks.projectOthers', units: 'lacks.unitsOthers' } as const

/** Says what is missing, and what leads to it for this person; `text` is all of it in words. */
export function wayOn(of: Lack): Way & { lack: string; text: string } {
  const lack = t(LACKS[of])
  const company = session.user.value?.currentTenantName ?? ''
  const way = ways[of]() ?? { advice: t(OTHERS[of], { company }), steps: [] }
  return { ...way, lack, text: join(lack, way.advice).trim() }
}

import type { UserCard } from '@/api/calls/account'
import { build, isDomestic } from '@/config/build'
import { t } from '@/locale'
import { dial } from '@/shell/phone/dial'
import { open } from '@/shell/stack'
import { session } from '@/store/session'
import { join } from '@/utils/words'

/** What is missing where a page has nothing to show. */
export type Lack = 'project' | 'units'
type Application = UserCard['projectApplication']

/** may add projects and their gateways: who runs a company, and who belongs to none yet */
export const addsProjects = () =>
  !isDomestic && (!!session.user.value?.isTenantAdmin || !session.user.value?.currentTenantId)

interface Way {
  /** what this person can do about it, or who can */
  advice: string
  steps: readonly { name: string; go(): unknown }[]
}
const call = { name: build.HOTLINE, go: () => dial(build.HOTLINE) }

/** In the domestic build somebody asks for a project, and staff of the service decide. */
function wayToProject(application: Application): Way {
  if (application === 'waiting') return { advice: t('lacks.projectWaits'), steps: [call] }
  const apply = { name: t('page.default.applyProject'), go: () => open('pages/auth/apply') }
  return { advice: t(application ? 'page.zef.verify.refused' : 'lacks.projectService'), steps: [apply, call] }
}

const ways: Readonly<Record<Lack, (application: Application) => Way | undefined>> = {
  project(application) {
    if (isDomestic) return wayToProject(application)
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

/**
 * Says what is missing, and what leads to it for this person; `text` is all of it in words. `application` is how it
 * stands with a project that they have asked for.
 */
export function wayOn(of: Lack, application?: Application): Way & { lack: string; text: string } {
  const lack = t(LACKS[of])
  const company = session.user.value?.currentTenantName ?? ''
  const way = ways[of](application) ?? { advice: t(OTHERS[of], { company }), steps: [] }
  return { ...way, lack, text: join(lack, way.advice).trim() }
}

import { isSameId, same } from '@/utils/same'
import { watch } from 'vue'
import type { Tenant, User, UserCard } from '@/api/calls/account'
import { api, heldBack, quietly, type CallOptions } from '@/api/client'
import { kinds } from '@/config/kinds'
import { ownTenantChange } from '@/features/account/keys'
import { tellOther } from '@/features/projects/projects'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { shell, top } from '@/shell/stack'
import { restart } from '@/shell/start'
import { session } from '@/store/session'
import { getPermissionList } from '@/utils/permissions'
import { arriveIn, forgetProject } from './tenant'

/**
 * Where the user stands: for which company, in which project. Whoever has the app open stays there, whatever is chosen
 * on other phones or in other windows. They are told when that is no longer possible, and move on with their own tap.
 */

/** Who the user is, and what they are in their companies. */
export const askUser = () => Promise.all([api.getUserInfo(), api.userCard()])

export const managed = (card?: Partial<UserCard> | null) => ({
  isAppManager: !!(card?.isAppAdmin || card?.isTenantAdmin),
  isTenantAdmin: !!card?.isTenantAdmin,
})

let rightsAsked = 0
export async function loadRights(options?: CallOptions) {
  const mine = ++rightsAsked
  const token = session.token()
  const { data } = await api.getUserPermission(undefined, options)
  // nothing is stored for somebody who has signed out meanwhile, or works for another company now and is asked anew
  if (mine === rightsAsked && session.token() === token) session.setPermissions(getPermissionList(data))
}

let telling: Promise<void> | undefined
/** Tells why the user has to leave, and does so with their tap. Whoever else finds out meanwhile waits for the same tap. */
const tell = (content: string, leave: () => void) =>
  (telling ??= dialogs
    .alert({ title: t('common.prompt'), content, confirmText: t('page.user.changedTenantTip4') })
    .then(leave)
    .finally(() => (telling = undefined)))

/** The user works for another company now. `go` leads to its projects. */
export const followTenant = ({ tenantId, tenantName }: Pick<Tenant, 'tenantId' | 'tenantName'>, go = () => restart()) =>
  tell(
    [
      t('page.user.changedTenantTip1'),
      tenantName,
      ', ',
      t('page.user.changedTenantTip2'),
      tenantName,
      t('page.user.changedTenantTip3'),
    ].join(''),
    () => {
      arriveIn(tenantId)
      go()
    },
  )

/** The current project is no longer there for the user. `go` leads to another one. */
export const leaveProject = (name: string, go = () => restart()) =>
  tell(t('home.projectGone', { name }), () => {
    forgetProject()
    go()
  })

/** The company that the cloud has the user working for. */
export const tenantOf = (card: Partial<UserCard> | null | undefined) =>
  card?.userTenants?.find(({ tenantId }) => isSameId(tenantId, card.currentTenantId))

/** Gives whether the user has moved on since, or signed out: then an answer says nothing of where they are now. */
function standing() {
  const token = session.token()
  const tenantId = session.user.value?.currentTenantId
  const projectId = session.project.value?.id
  return () =>
    session.token() !== token ||
    session.user.value?.currentTenantId !== tenantId ||
    session.project.value?.id !== projectId ||
    !!ownTenantChange.now ||
    isLanding()
}
/** The company for which the user works now, if it is another one than here. */
function otherTenant(card: Partial<UserCard> | null | undefined) {
  const here = session.user.value?.currentTenantId
  const tenant = tenantOf(card)
  return here && tenant && !isSameId(tenant.tenantId, here) ? tenant : undefined
}

/** Hears of a company that was changed while no socket was open. */
export async function lookAtTenant() {
  const movedOn = standing()
  const { data: card } = await api.userCard(undefined, { quiet: true })
  const other = otherTenant(card)
  if (other && !movedOn()) await followTenant(other)
}

async function look() {
  const movedOn = standing()
  const here = session.project.value
  const [who, found] = await Promise.allSettled([
    quietly(askUser),
    here && api.queryProjectById({ projectId: here.id }, { quiet: true }),
    loadRights({ quiet: true }),
  ])
  if (movedOn()) return

  if (who.status === 'fulfilled') {
    const [{ data: user }, { data: card }] = who.value
    const other = otherTenant(card)
    if (other) return followTenant(other)
    if (user) session.setUser({ ...(user as User), ...managed(card) })
  }
  if (!here || found.status === 'rejected' || !found.value?.success) return
  const { data } = found.value
  if (!data) return leaveProject(here.name)
  const renewed = { ...session.project.value!, ...data }
  if (!same(renewed, session.project.value)) session.setProject(renewed)
  await tellElsewhere()
}

const isLanding = () => top()?.route === 'pages/landing/index'

/** Says once that the user has chosen another project elsewhere. */
export async function tellElsewhere() {
  const kind = session.kind.value
  if (kind) await tellOther(kinds[kind].codes[0] ?? kind).catch(() => undefined) // the next look finds it too
}

let looking: Promise<void> | undefined
/**
 * Looks whether the user can stay where they are, and what they may do there: others may have changed it. Pages show and
 * hide by it what needs a right.
 */
export const lookAround = (): Promise<void> =>
  session.token() && !isLanding() ? (looking ??= look().finally(() => (looking = undefined))) : Promise.resolve()

/**
 * Looks around whenever the app comes to the front, and when the cloud holds something back. Where the cloud does not
 * tell rights by the project, it tells in each one anew who the user is.
 */
export function keepLooking() {
  watch(
    () => session.project.value?.id,
    () => session.project.value && !session.project.value.rightsForAll && void lookAround(),
  )
  watch(
    () => shell.inFront,
    (now) => now && void lookAround(),
  )
  heldBack.on(() => void lookAround())
}

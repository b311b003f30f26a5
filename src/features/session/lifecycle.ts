import { Capacitor } from '@capacitor/core'
import { watch } from 'vue'
import { address, api, heldBack } from '@/api/client'
import { loadDictionaries } from '@/api/dictionaries'
import { tenantSocket } from '@/api/tenantSocket'
import { usage } from '@/api/usage'
import { build, isDomestic } from '@/config/build'
import { isRoute, pages } from '@/config/pages'
import { ownTenantChange } from '@/features/account/keys'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { onShortcut } from '@/shell/phone/launch'
import { lineBack, online } from '@/shell/phone/network'
import { onPushTap } from '@/shell/phone/push'
import { beforeNavigation, parseAddress, shell, top } from '@/shell/stack'
import { whenQuiet } from '@/shell/quiet'
import { restart } from '@/shell/start'
import { same } from '@/utils/same'
import { forgetWindow } from '@/shell/storage'
import { sessionToken } from '@/store/keys'
import { session, showTabs, signedOut } from '@/store/session'
import { lookAtClock } from '@/utils/time'
import { askUser, loadRights, managed } from './landing'
import { dropShortcutQuestion, runWaitingShortcut } from './shortcutStart'
import { PROJECT_SCENES, PROJECT_TYPES } from './usageNames'

/** The address at which the service centre in use announces changes of the user's tenant. */
function target() {
  const userId = session.user.value?.userId
  const token = session.token()
  if (!userId || !token) return undefined
  const base = address(`kelt-basic-account/tenant/change/${encodeURIComponent(userId)}`).replace(/^http/, 'ws')
  return { url: isDomestic && build.CLOUD_ENV !== 'prod' ? base.replace('/api/', '/test/api/') : base, token }
}
/** Hears when the user's tenant is changed elsewhere. */
const socket = tenantSocket({
  target,
  online,
  open: (url, token) => new WebSocket(url, token),
  message({ currentTenantId, currentTenantName }) {
    if (currentTenantId === session.user.value?.currentTenantId) return
    const own = ownTenantChange.now
    ownTenantChange.now = false
    if (!own) void tellTenant(currentTenantName)
  },
})

let telling = false
async function tellTenant(name: string) {
  if (telling) return
  telling = true
  await dialogs.alert({
    title: t('common.prompt'),
    content: [
      t('page.user.changedTenantTip1'),
      name,
      ', ',
      t('page.user.changedTenantTip2'),
      name,
      t('page.user.changedTenantTip3'),
    ].join(''),
    confirmText: t('page.user.changedTenantTip4'),
  })
  telling = false
  restart()
}

/** Each page that is opened is counted, with the one before it. */
let previous: string | undefined
function countPage(to: string) {
  const { route } = parseAddress(to)
  const project = session.project.value
  usage.record('page_load_end', {
    pageUrl: `/${route}`,
    pageName: (isRoute(route) && pages[route][1]) || undefined,
    prePage: previous,
    projectType: PROJECT_TYPES[String(project?.projectType)],
    projectScene: PROJECT_SCENES[String(project?.projectScene)],
    projectCode: project?.code,
    areaName: project?.areaName,
  })
  previous = `/${route}`
}

async function refreshUser() {
  const token = session.token()
  if (!token) return
  try {
    const [{ data: user }, { data: card }] = await askUser()
    // nothing is stored for somebody who has signed out meanwhile
    if (user && session.token() === token) session.setUser({ ...user, ...managed(card) })
  } catch {
    // the stored record stays
  }
}

/**
 * Projects that were left because the user had lost them. Each is left only once, since the app may find that it is
 * there after all.
 */
const left = new Set<string>()
/**
 * Loads the rights that the user has in the current project. If something was `refused` and the project is gone, the
 * app starts again and finds another one.
 */
async function checkProject(refused: boolean) {
  const projectId = session.project.value?.id
  if (!projectId || left.has(projectId)) return
  const { success, data } = await api.queryProjectById({ projectId }, { quiet: true })
  const project = session.project.value
  if (!success || project?.id !== projectId) return
  if (data) {
    const told = { ...project, rights: data.rights, rightsForAll: data.rightsForAll }
    if (!same(told, project)) session.setProject(told)
  } else if (refused) {
    left.add(projectId)
    restart()
  }
}

let checking = false
/** Loads the user's rights again, which somebody may have changed. Pages show and hide by them what needs a right. */
async function refreshRights(refused = false) {
  if (checking || !session.token()) return
  checking = true
  // what fails leaves the old rights as they are
  await Promise.allSettled([loadRights({ quiet: true }), checkProject(refused)])
  checking = false
}

/** Reloads this window when somebody has signed out, or in as another person, in another window. */
function followWindows() {
  let timer: ReturnType<typeof setTimeout> | undefined
  addEventListener('storage', ({ key, oldValue, newValue }) => {
    if (key !== sessionToken.key || oldValue === newValue) return
    clearTimeout(timer)
    timer = setTimeout(() => {
      forgetWindow()
      location.reload()
    }, 300)
  })
}

/** Starts everything that runs as long as the app. */
export function startApp() {
  beforeNavigation(countPage)
  usage.record('predefine_pageview')
  showTabs()
  whenQuiet(loadDictionaries)
  setInterval(lookAtClock, 10_000)
  followWindows()
  // connects anew when the user, the session or the service centre changes
  watch(
    () => JSON.stringify(target()),
    (there) => (there ? whenQuiet(socket.connect) : socket.close()),
    { immediate: true },
  )
  signedOut.on(socket.close)
  if (isDomestic)
    void onPushTap(
      (payload) => restart({ payload: JSON.stringify(payload) }),
      () => !!session.token(),
    )
  if (Capacitor.isNativePlatform())
    void import('@/shell/phone/container').then(({ startContainer }) => startContainer())
  // while the app is starting, the landing page asks
  const askShortcut = () => top()?.route !== 'pages/landing/index' && void runWaitingShortcut().catch(() => undefined)
  onShortcut(() => {
    dropShortcutQuestion()
    askShortcut()
  })
  lineBack.on(askShortcut)
  watch(
    () => shell.inFront,
    (now) => {
      if (!now) return
      lookAtClock()
      void refreshUser()
      void refreshRights()
    },
  )
  heldBack.on(() => void refreshRights(true))
}

import { Capacitor } from '@capacitor/core'
import { watch } from 'vue'
import { address } from '@/api/client'
import { tenantSocket } from '@/api/tenantSocket'
import { usage } from '@/api/usage'
import { build, isDomestic } from '@/config/build'
import { isRoute, pages } from '@/config/pages'
import { ownTenantChange } from '@/features/account/keys'
import { withTexts } from '@/locale'
import { mayLeave } from '@/shell/layers'
import { onShortcut } from '@/shell/phone/launch'
import { online } from '@/shell/phone/network'
import { onPushTap } from '@/shell/phone/push'
import { beforeNavigation, parseAddress, shell, top } from '@/shell/stack'
import { whenQuiet } from '@/shell/quiet'
import { restart } from '@/shell/start'
import { forgetWindow } from '@/shell/storage'
import { sessionToken } from '@/store/keys'
import { session, showTabs, signedOut } from '@/store/session'
import { isSameId } from '@/utils/same'
import { lookAtClock } from '@/utils/time'
import { followTenant, keepLooking, lookAtTenant } from './place'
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
  open: (url, protocols) => new WebSocket(url, protocols),
  opened: () => whenQuiet(lookAtTenant),
  message({ currentTenantId, currentTenantName }) {
    if (isSameId(currentTenantId, session.user.value?.currentTenantId)) return
    const own = ownTenantChange.now
    ownTenantChange.now = false
    if (!own) void followTenant({ tenantId: currentTenantId, tenantName: currentTenantName })
  },
})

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

async function shortcutTapped() {
  const { dropShortcutQuestion, runWaitingShortcut } = await withTexts(() => import('./shortcutStart'))
  dropShortcutQuestion()
  if (top()?.route !== 'pages/landing/index') await runWaitingShortcut()
}

/** Starts everything that runs as long as the app. */
export function startApp() {
  beforeNavigation(countPage)
  usage.record('predefine_pageview')
  showTabs()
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
      async (payload) => (await mayLeave(shell.stack)) && restart({ payload: JSON.stringify(payload) }),
      () => !!session.token(),
    )
  if (Capacitor.isNativePlatform())
    void import('@/shell/phone/container').then(({ startContainer }) => startContainer())
  // while the app is starting, the landing page asks
  onShortcut(() => void shortcutTapped().catch(() => undefined))
  watch(
    () => shell.inFront,
    (now) => now && lookAtClock(),
  )
  keepLooking()
}

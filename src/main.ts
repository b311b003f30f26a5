import { createApp } from 'vue'
import App from './App.vue'
import { CallError } from './api/client'
import type { Route } from './config/pages'
import { startApp } from './features/session/lifecycle'
import { allTexts, switchLang } from './locale'
import { followAddress } from './shell/address'
import { ignoreEchoes } from './shell/echo'
import { allGlyphs } from './shell/glyphs'
import { fetchAhead, loadPagesWith, relaunch, shell } from './shell/stack'
import { signInPage } from './shell/start'
import { startTheme } from './shell/theme'
import { session } from './store/session'
import './styles/look.css'

/** what the first pages do without, to be there sooner */
const rest = () => Promise.all([allTexts(), allGlyphs()])

// one file for each route, at the route's own path; a family's small parts stand in its `components`
const files = import.meta.glob(['./pages/**/*.vue', './components/*/index.vue', '!./pages/**/components/**'])
loadPagesWith(
  Object.fromEntries(
    Object.entries(files).map(([file, load]) => {
      const route = file.slice(2, -4)
      const early = /^pages\/(landing|login)\//.test(route)
      return [route, early ? load : async () => (await Promise.all([load(), rest()]))[0]]
    }),
  ) as Parameters<typeof loadPagesWith>[0],
)

// the request client has told the user already
addEventListener('unhandledrejection', (event) => {
  if (event.reason instanceof CallError) event.preventDefault()
})
document.addEventListener('visibilitychange', () => (shell.inFront = !document.hidden))

// what is seen first comes together with its texts, not after them
fetchAhead('pages/landing/index')
if (!session.token()) fetchAhead(signInPage)

ignoreEchoes()
startTheme()
try {
  await switchLang(undefined, true)
} catch (error) {
  setTimeout(() => location.reload(), 3000) // without texts there is nothing to show: the line was gone
  throw error
}
startApp()
createApp(App).mount('#app')
relaunch('pages/landing/index' satisfies Route)
followAddress()
// by the time that somebody has signed in, what all homes need is there
setTimeout(() => fetchAhead('pages/zef/index'), 2000)

// a mouse: some controls listen to touch only
if (!('ontouchstart' in window)) void import('@vant/touch-emulator')

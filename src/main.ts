import { createApp, type Component } from 'vue'
import App from './App.vue'
import { CallError } from './api/client'
import { debugging } from './components/debugging'
import { isDomestic } from './config/build'
import { pages, type Route } from './config/pages'
import { startApp } from './features/session/lifecycle'
import { allTexts, switchLang } from './locale'
import Landing from './pages/landing/index.vue'
import DomesticSignIn from './pages/login/index.vue'
import SignIn from './pages/login/index_en.vue'
import { followAddress } from './shell/address'
import { ignoreEchoes } from './shell/echo'
import { moreGlyphs } from './shell/glyphs'
import { fitHints } from './shell/hints'
import { mendPictures } from './shell/pictures'
import { fetchAhead, loadPagesWith, marked, relaunch, shell } from './shell/stack'
import { signInPage } from './shell/start'
import { startTheme } from './shell/theme'
import { session } from './store/session'
import './styles/look.css'

/** the pages before anybody is signed in are part of the app's first file, and drawn with its first frame */
const signIn = { default: isDomestic ? DomesticSignIn : SignIn }
const early: { [R in Route]?: { default: Component } } = {
  'pages/landing/index': { default: Landing },
  // a build has the sign-in of its own market only, also for those who ask for the other
  'pages/login/index': signIn,
  'pages/login/index_en': signIn,
}
const homes = import.meta.glob<{ default: Component }>(
  './pages/{zef,zef-nh,fcu/home,lift,heatPump,water,air-compressor}/index.vue',
)
// even the list of the other pages' files waits until it is needed
const load = (route: Route) => homes[`./${route}.vue`]?.() ?? import('./pageFiles').then((files) => files.load(route))
/** the code of a page, together with all that the first pages do not need */
async function fetched(route: Route) {
  const glyphs = moreGlyphs(route === 'pages/zef/index' ? 'home' : 'all')
  const [page] = await Promise.all([load(route), import('./rest'), allTexts(), glyphs])
  return page
}
const routes = (Object.keys(pages) as Route[]).filter((route) => !marked(route, 'N'))
loadPagesWith(Object.fromEntries(routes.map((route) => [route, () => early[route] ?? fetched(route)])))

// the request client has told the user already
addEventListener('unhandledrejection', (event) => {
  if (event.reason instanceof CallError) event.preventDefault()
})
document.addEventListener('visibilitychange', () => (shell.inFront = !document.hidden))

ignoreEchoes()
fitHints()
mendPictures()
startTheme()
void switchLang(undefined, true)
function start() {
  startApp()
  relaunch(session.token() ? 'pages/landing/index' : signInPage)
  createApp(App).mount('#app')
  followAddress()
  // loads what all homes need while somebody signs in
  setTimeout(() => fetchAhead('pages/zef/index'), 2000)
}
// whoever looks for a fault sees the first calls too
if (debugging.value) void import('./components/pageLog').then(start, start)
else start()

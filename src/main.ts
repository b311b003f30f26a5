import { createApp } from 'vue'
import App from './App.vue'
import { CallError } from './api/client'
import type { Route } from './config/pages'
import { startApp } from './features/session/lifecycle'
import { switchLang } from './locale'
import { followAddress } from './shell/address'
import { loadPagesWith, relaunch, shell } from './shell/stack'
import { startTheme } from './shell/theme'
import './styles/look.css'

// one file for each route, at the route's own path; a family's small parts stand in its `components`
const files = import.meta.glob(['./pages/**/*.vue', '!./pages/**/components/**'])
loadPagesWith(
  Object.fromEntries(Object.entries(files).map(([file, load]) => [file.slice(2, -4), load])) as Parameters<
    typeof loadPagesWith
  >[0],
)

// the request client has told the user already
addEventListener('unhandledrejection', (event) => {
  if (event.reason instanceof CallError) event.preventDefault()
})
document.addEventListener('visibilitychange', () => (shell.inFront = !document.hidden))

startTheme()
await switchLang(undefined, true)
startApp()
createApp(App).mount('#app')
relaunch('pages/landing/index' satisfies Route)
followAddress()

// a mouse: some controls listen to touch only
if (!('ontouchstart' in window)) void import('@vant/touch-emulator')

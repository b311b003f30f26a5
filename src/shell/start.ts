import { isDomestic } from '@/config/build'
import type { Route } from '@/config/pages'
import { relaunch, top } from './stack'

export const signInPage: Route = isDomestic ? 'pages/login/index' : 'pages/login/index_en'

/** Leads to the sign-in page, once, however many calls found the session gone. */
export function toSignIn() {
  if (top()?.route !== signInPage) relaunch(signInPage)
}

/** Starts the app's decisions over: who is signed in, where, with which kind. */
export const restart = (query?: Record<string, string | undefined>) => relaunch('pages/landing/index', query)

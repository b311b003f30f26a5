import { isDomestic } from '@/config/build'
import type { Route } from '@/config/pages'
import { relaunch, top } from './stack'

export const signInPage: Route = isDomestic ? 'pages/login/index' : 'pages/login/index_en'

/** Opens the sign-in page, once, however many calls find the session gone at the same time. */
export function toSignIn() {
  if (top()?.route !== signInPage) relaunch(signInPage)
}

/** Begins as the app's start does: finds out who is signed in, in which project, with which kind. */
export const restart = (query?: Record<string, string | undefined>) => relaunch('pages/landing/index', query)

import type { Component } from 'vue'
import type { Route } from './config/pages'

// one file for each route, at the route's own path; a family's small parts stand in its `components`
const files = import.meta.glob<{ default: Component }>([
  './pages/**/*.vue',
  './components/*/index.vue',
  '!./pages/**/components/**',
  '!./pages/login/index{,_en}.vue', // these are in the app's first file
])

/** Fetches the code of a page. */
export const load = (route: Route) => files[`./${route}.vue`]!()

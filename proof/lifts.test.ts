/*
 * Proves the control of lifts from two pages, without schedules or shortcuts being made, then runs
 * the rounds over the pages of the site.
 */
import { prove } from './prove'
import { staysTrue } from './rounds'

const lifts = { name: 'lifts', who: 'lena', site: '1006', kind: 'lift', holds: { elevator: 10 } } as const

prove({
  ...lifts,
  starts: ['pages/lift/batch', 'pages/lift/device'],
})

staysTrue({
  ...lifts,
  pages: [
    'pages/user/index',
    'pages/lift/index',
    'pages/lift/device',
    'pages/lift/event/index',
    'pages/lift/plan/index',
    'pages/lift/service/index',
  ],
  ofUnit: ['pages/lift/detail/index'],
})

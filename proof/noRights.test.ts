/*
 * Hands `prove` a single case, whose pages for making a schedule or shortcut are not among its
 * starts.
 */
import { prove } from './prove'

prove({
  name: 'indoor units, for a floor colleague',
  who: 'jonas',
  site: '1001',
  kind: 'zef',
  holds: { indoor: 10 },
  starts: ['pages/zef-device-batch/index', 'pages/zef-device/index', 'pages/device/index', 'pages/shortcuts/index'],
  makes: { schedule: 'pages/zef-schedule-detail/index', shortcut: 'pages/shortcuts-detail/create/index' },
})

/*
 * Runs the rounds over the pages of a site with compressors, and over the page of a single one.
 */
import { staysTrue } from './rounds'

staysTrue({
  name: 'compressors',
  who: 'piet',
  site: '1010',
  kind: 'air-compressor',
  holds: { airCompressor: 3 },
  pages: [
    'pages/user/index',
    'pages/air-compressor/index',
    'pages/fault/index',
    'pages/air-compressor/healthReport/index',
  ],
  ofUnit: ['pages/air-compressor/device-detail/index'],
})

import { prove } from './prove'

prove({
  name: 'lifts',
  who: 'lena',
  site: '1006',
  kind: 'lift',
  holds: { elevator: 10 },
  starts: ['pages/lift/batch', 'pages/lift/device'],
})

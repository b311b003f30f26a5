import { serveAlike } from './core/serve'

/** Fan-coils ask under paths of their own; much of it is answered as for indoor units. */
serveAlike({
  getCommonNamesFCU: 'getCommonNames',
  deviceNameUpdateFCU: 'deviceNameUpdate',
})

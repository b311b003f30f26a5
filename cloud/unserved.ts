import './main'
import { unserved } from './core/serve'

const names = unserved()
console.log(names.join('\n'))
console.log(`${names.length} endpoints are not served yet`)

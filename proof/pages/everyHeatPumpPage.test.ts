import { looksAround } from './everyPage'

looksAround((kind) => kind === 'heatPump')

import { looksAround } from './everyPage'

looksAround((kind) => !['zef', 'heatPump'].includes(kind))

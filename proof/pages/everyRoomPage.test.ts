import { looksAround } from './everyPage'

looksAround((kind) => kind === 'zef')

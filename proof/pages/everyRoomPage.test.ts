/*
 * Runs both page checks for the zef kind alone.
 */
import { looksAround } from './everyPage'
import { fillsIn } from './leaving'

looksAround((kind) => kind === 'zef')
fillsIn((kind) => kind === 'zef')

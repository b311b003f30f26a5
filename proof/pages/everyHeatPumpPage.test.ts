/*
 * Runs both page checks for the heat pump kind alone.
 */
import { looksAround } from './everyPage'
import { fillsIn } from './leaving'

looksAround((kind) => kind === 'heatPump')
fillsIn((kind) => kind === 'heatPump')

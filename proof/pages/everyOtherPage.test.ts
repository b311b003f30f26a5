/*
 * Runs both page checks for kinds without their own file.
 */
import { looksAround } from './everyPage'
import { fillsIn } from './leaving'

looksAround((kind) => !['zef', 'heatPump'].includes(kind))
fillsIn((kind) => !['zef', 'heatPump'].includes(kind))

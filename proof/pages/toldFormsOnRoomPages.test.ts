/*
 * Registers the comparison of answer forms for zef and zir alone.
 */
import { showsTheSameInAllForms } from './toldForms'

showsTheSameInAllForms((kind) => ['zef', 'zir'].includes(kind))

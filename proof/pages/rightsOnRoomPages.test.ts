/*
 * Hands './rights' a filter that lets through zef and zir alone.
 */
import { offersWhatIsAllowed } from './rights'

offersWhatIsAllowed((kind) => ['zef', 'zir'].includes(kind))

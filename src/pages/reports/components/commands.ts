import { commands as cars } from '@/kinds/lift/commands'
import { logged as rooms } from '@/kinds/zef/rows'

/** What tasks of indoor units can have told them; those in the cars of lifts are logged here too. */
export const commands = { ...cars.commands, ...rooms }

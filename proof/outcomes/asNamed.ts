import type { Judge } from '../moments'

/** A tick among groups takes what it names, and nothing that stands elsewhere. */
export const asNamed = (): Judge => ({
  picked: ({ units, named }) =>
    units > named ? `${units} units were ticked or let go at once, where the screen names ${named}` : undefined,
})

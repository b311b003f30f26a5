import type { Judge } from '../moments'

/** A tick among groups takes what it names, and nothing that stands elsewhere; nobody drops out of a choice without a word. */
export const asNamed = (): Judge => ({
  picked: ({ units, named }) =>
    units > named ? `${units} units were ticked or let go at once, where the screen names ${named}` : undefined,
  dropped: ({ units, said }) =>
    said ? undefined : `${units} chosen units have dropped out, and the page does not say so`,
})

import type { Judge } from '../moments'

/** A tick in a tree of groups changes no more units than it names, and no chosen unit drops out without a word. */
export const asNamed = (): Judge => ({
  picked: ({ units, named }) =>
    units > named ? `${units} units were ticked or let go at once, where the screen names ${named}` : undefined,
  dropped: ({ units, said }) =>
    said ? undefined : `${units} chosen units have dropped out, and the page does not say so`,
})

let coming: Promise<unknown> | undefined

/** Fetches the glyphs that the first page does without. */
export function allGlyphs(): Promise<unknown> {
  return (coming ??= import('virtual:glyphs').then(
    ({ default: sprite }) => document.body.insertAdjacentHTML('afterbegin', sprite),
    (error: unknown) => {
      coming = undefined // the next page asks again
      throw error
    },
  ))
}

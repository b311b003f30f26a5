let coming: Promise<{ home: string; others: string }> | undefined
const drawn = new Set<string>()

/** Loads the glyphs that the first page does not need: those of the home page, or all. */
export async function moreGlyphs(which: 'home' | 'all'): Promise<void> {
  coming ??= import('virtual:glyphs').catch((error: unknown) => {
    coming = undefined // the next page asks again
    throw error
  })
  const { home, others } = await coming
  // in two parts, since a slow phone needs time to read hundreds of drawings
  for (const sprite of which === 'home' ? [home] : [home, others])
    if (!drawn.has(sprite)) {
      drawn.add(sprite)
      document.body.insertAdjacentHTML('afterbegin', sprite)
    }
}

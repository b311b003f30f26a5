import { standing } from '@/store/place'

/**
 * Of several questions the newest counts, since answers overtake each other on a slow line. None counts once the user
 * stands elsewhere.
 */
export function newest() {
  let latest = 0
  return {
    /** To be called with each question. The function given back says whether its answer still counts. */
    begin(): () => boolean {
      const [mine, stays] = [++latest, standing()]
      return () => mine === latest && stays()
    },
  }
}

import { standing } from '@/store/place'

/**
 * Of several questions, the newest counts: answers overtake each other on a slow line. None counts once the user stands
 * elsewhere: with another session, for another company or in another project.
 */
export function newest() {
  let latest = 0
  return {
    /** To be called with each question. The function given back says whether its answer still counts. */
    begin(): () => boolean {
      const [mine, there] = [++latest, standing()]
      return () => mine === latest && standing() === there
    },
  }
}

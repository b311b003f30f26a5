import { projectCode } from '@/features/powerPlant/tasks'
import { stored } from '@/shell/storage'

/** What somebody has written down about an enterprise, until it can be signed. The phone keeps one for each project. */
export interface Draft {
  name: string
  accounts: string[]
}
const drafts = stored<Record<string, Draft>>('power_plant_enterprises')

export const readDraft = (): Draft => drafts.get()?.[projectCode()] ?? { name: '', accounts: ['', ''] }
export const saveDraft = (draft: Draft) => drafts.set({ ...drafts.get(), [projectCode()]: draft })

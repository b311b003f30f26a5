import { stored } from '@/shell/storage'

/** A parameter whose course somebody wants to see; `value` is its key. */
export interface ChosenParam {
  label: string
  value: string
}
const all = stored<Record<string, ChosenParam[]>>('selectParams')

/** What was chosen on this phone, for each machine. */
export const chosenParams = {
  of: (nid: string) => all.get()?.[nid] ?? [],
  set: (nid: string, chosen: readonly ChosenParam[]) => all.set({ ...all.get(), [nid]: [...chosen] }),
}

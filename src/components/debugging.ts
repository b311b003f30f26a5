import { ref, watch } from 'vue'
import { stored } from '@/shell/storage'

/** A hidden switch for finding faults on a phone: while it is on, every page has a button that shows the log. */
const kept = stored<boolean>('openDebuger')
export const debugging = ref(!!kept.get())
watch(debugging, kept.set)

import { computed, reactive } from 'vue'

/** What the user reaches in the current integrated project, as its home has last counted it. */
export const held = reactive({ indoor: true, heatPumps: false })
/** They look after its heat pumps alone: what is about indoor units would be empty. */
export const onlyHeatPumps = computed(() => !held.indoor && held.heatPumps)

import { computed, shallowRef } from 'vue'

/** Several sheets of which one is open at a time: its name, and what the `v-model:open` of each takes. */
export function useSheets<Name extends string>() {
  const sheet = shallowRef<Name>()
  const openOf = (name: Name) =>
    computed({ get: () => sheet.value === name, set: (now) => (sheet.value = now ? name : undefined) })
  return { sheet, openOf }
}

import { computed } from 'vue'
import { api } from '@/api/client'
import { isDomestic } from '@/config/build'
import { useHomeData } from '@/features/home/home'

/** Whether the project of a home takes part in the virtual power plant; there is one in China alone. */
export function useJoins() {
  if (!isDomestic) return computed(() => false)
  const { data } = useHomeData(({ code }) => api.functionEnabled({ projectCode: code }, { quiet: true }), {
    aside: true,
  })
  return computed(() => !!data.value)
}

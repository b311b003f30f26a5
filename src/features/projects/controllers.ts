import { api } from '@/api/client'
import { useLoad } from '@/api/load'
import { session } from '@/store/session'

/** Whether the current project has T9 controllers, which make schedules of their own. */
export function useHasT9() {
  const projectId = session.project.value?.id
  const { data, run } = useLoad(() => api.postIsT9Project({ projectId: String(projectId) }))
  if (projectId) void run()
  return data
}

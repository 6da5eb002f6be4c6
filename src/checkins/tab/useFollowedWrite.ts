import { useQueryClient } from '@tanstack/vue-query'
import { ref } from 'vue'

import { waitForScreens } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { toast } from '@/ui/toast'

/** Changes a client's check-in templates; reports success only once the page shows the change. */
export function useFollowedWrite(clientId: string) {
  const queryClient = useQueryClient()
  const isRunning = ref(false)

  /** Resolves to false on failure; `write` has then shown the error. */
  async function follow(write: () => Promise<unknown>, success: string): Promise<boolean> {
    isRunning.value = true
    try {
      await write()
      const { clients, checkins } = queryKeys
      await waitForScreens(queryClient, [clients.detail(clientId), checkins.list(clientId)])
      toast.success(success)
      return true
    } catch {
      return false
    } finally {
      isRunning.value = false
    }
  }

  return { follow, isRunning }
}

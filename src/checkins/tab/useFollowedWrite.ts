import { useQueryClient } from '@tanstack/vue-query'
import { ref } from 'vue'

import { waitForScreens } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { toast } from '@/ui/toast'

/** Runs a change of a client's check-in templates and reports success only after the tab was reloaded. */
export function useFollowedWrite(clientId: string) {
  const queryClient = useQueryClient()
  const isRunning = ref(false)

  /** Resolves to false on failure, whose toast the write shows itself. */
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

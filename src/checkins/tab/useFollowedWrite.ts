import { useQueryClient } from '@tanstack/vue-query'
import { ref } from 'vue'

import { waitForScreens } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { toast } from '@/ui/toast'

/** Follows a change of what a client has to fill in until the tab shows what has become of it. */
export function useFollowedWrite(clientId: string) {
  const queryClient = useQueryClient()
  const isRunning = ref(false)

  /** Tells whether it has succeeded; a failure has shown its own toast. */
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

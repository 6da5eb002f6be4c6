import { useQueryClient } from '@tanstack/vue-query'
import { reactive, readonly } from 'vue'

import { waitForScreens } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ClientStatusAction } from '@/domain/client'

/** What is being done with clients, until the screen shows what has become of them. */
export function useClientWork() {
  const queryClient = useQueryClient()
  const running = reactive(new Map<string, ClientStatusAction>())

  /** Tells whether the work has succeeded; a failure has shown its own toast. */
  async function follow(
    id: string,
    action: ClientStatusAction,
    work: Promise<unknown>,
  ): Promise<boolean> {
    running.set(id, action)
    const isDone = await work.then(
      () => true,
      () => false,
    )
    void waitForScreens(queryClient, [queryKeys.clients.all()]).finally(() => running.delete(id))
    return isDone
  }

  return { running: readonly(running), follow }
}

export type ClientWork = ReturnType<typeof useClientWork>

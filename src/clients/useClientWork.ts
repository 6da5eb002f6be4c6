import { useQueryClient } from '@tanstack/vue-query'
import { reactive, readonly } from 'vue'

import { waitForScreens } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ClientStatusAction } from '@/domain/client'

/** Running changes of clients. Each lasts until the list shows its result. */
export function useClientWork() {
  const queryClient = useQueryClient()
  const running = reactive(new Map<string, ClientStatusAction>())

  /** Resolves to false after a failure, for which a toast was shown. */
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

import { useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { useIntervalFn } from '@vueuse/core'

export const CHECK_INTERVAL = 3000
export const MOST_CHECKS = 20

interface Polled<Status> {
  statusKey: QueryKey
  isDone: (status: Status) => boolean
  whenDone?: () => void
}

/**
 * For what the user finishes elsewhere, in the messenger or by a link in a letter, and only the service is
 * notified: after `start`, the status is polled for a minute, or until it is done.
 */
export function useStatusPolling<Status>({ statusKey, isDone, whenDone }: Polled<Status>) {
  const queryClient = useQueryClient()
  let checks = 0

  const { isActive, pause, resume } = useIntervalFn(checkStatus, CHECK_INTERVAL, {
    immediate: false,
  })

  /** Marks the status as stale, so that it is reloaded when the user returns to the page. */
  const expectChange = () =>
    queryClient.invalidateQueries({ queryKey: statusKey, refetchType: 'none' })

  async function checkStatus(): Promise<void> {
    if (checks === MOST_CHECKS) return pause()
    checks += 1
    // cancelRefetch: on a slow connection each check would cancel the previous one, and none would finish.
    await queryClient.invalidateQueries({ queryKey: statusKey }, { cancelRefetch: false })
    const status = queryClient.getQueryData<Status>(statusKey)
    if (!status || !isDone(status)) return expectChange()
    if (!isActive.value) return
    pause()
    whenDone?.()
  }

  return {
    start(): void {
      checks = 0
      resume()
      void expectChange()
    },
  }
}

/*
 * Takes a sent check-in off the cached notification center and home page, so that it no longer
 * shows as a task before the service catches up. The caches are changed first, and the center is
 * reloaded later.
 */
import { useQueryClient } from '@tanstack/vue-query'

import { changeAnswers, invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { DashboardSummary } from '@/domain/clientHome'
import type { ClientNotificationCenter } from '@/domain/notification'

/** Milliseconds until the service has removed a sent check-in from the client's tasks. */
const TASKS_DELAY = 3000

const center = queryKeys.my.notificationCenter()
const home = queryKeys.my.dashboard()

/**
 * Keeps a cached count of 0 at 0 instead of -1.
 */
const oneLess = (count: number): number => Math.max(0, count - 1)

const withoutTask = (
  { actions, actionCount, badgeCount, ...others }: ClientNotificationCenter,
  checkinId: string,
): ClientNotificationCenter => ({
  ...others,
  actions: actions.filter(({ relatedEntityId }) => relatedEntityId !== checkinId),
  actionCount: oneLess(actionCount),
  badgeCount: oneLess(badgeCount),
})

/** Removes a sent check-in from the cached home page and notification bell. */
export function useAnsweredTask() {
  const queryClient = useQueryClient()

  async function settleTask(checkinId: string): Promise<void> {
    await Promise.all([
      changeAnswers<ClientNotificationCenter>(queryClient, center, (tasks) =>
        withoutTask(tasks, checkinId),
      ),
      changeAnswers<DashboardSummary>(queryClient, home, (day) =>
        day.pendingCheckin?.checkInId === checkinId ? { ...day, pendingCheckin: null } : day,
      ),
    ])
    // Not awaited, so the caller goes on once the caches are changed. Reloading at once could
    // bring the task back from the service.
    setTimeout(() => invalidate(queryClient, [center]), TASKS_DELAY)
  }

  return { settleTask }
}

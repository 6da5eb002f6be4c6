import { useQueryClient } from '@tanstack/vue-query'

import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { changeStored } from '@/core/queryPersistence'
import type { DashboardSummary } from '@/domain/clientHome'
import type { ClientNotificationCenter } from '@/domain/notification'

/** Milliseconds until the service has removed a sent check-in from the client's tasks. */
const TASKS_DELAY = 3000

const center = queryKeys.my.notificationCenter()
const home = queryKeys.my.dashboard()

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
    // Running requests may still bring the check-in back.
    await Promise.all([center, home].map((queryKey) => queryClient.cancelQueries({ queryKey })))
    queryClient.setQueryData<ClientNotificationCenter>(
      center,
      (tasks) => tasks && withoutTask(tasks, checkinId),
    )
    const withoutCheckin = <Day extends DashboardSummary | undefined>(day: Day): Day =>
      day?.pendingCheckin?.checkInId === checkinId ? { ...day, pendingCheckin: null } : day
    queryClient.setQueriesData<DashboardSummary>({ queryKey: home }, withoutCheckin)
    // Change the stored copy too, with which the home page starts after a reload.
    await changeStored<DashboardSummary>(queryClient, [home], (state) => {
      state.data = withoutCheckin(state.data)
    })
    setTimeout(() => invalidate(queryClient, [center]), TASKS_DELAY)
  }

  return { settleTask }
}

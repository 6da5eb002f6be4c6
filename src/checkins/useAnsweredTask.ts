import { useQueryClient } from '@tanstack/vue-query'

import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { changeStored } from '@/core/queryPersistence'
import type { DashboardSummary } from '@/domain/clientHome'
import type { ClientNotificationCenter } from '@/domain/notification'

/** Until the service has crossed a sent check-in off the client's tasks. */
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

/** Home and bell no longer ask for a check-in that has just been sent. */
export function useAnsweredTask() {
  const queryClient = useQueryClient()

  async function settleTask(checkinId: string): Promise<void> {
    // Answers on their way may still hold it.
    await Promise.all([center, home].map((queryKey) => queryClient.cancelQueries({ queryKey })))
    queryClient.setQueryData<ClientNotificationCenter>(
      center,
      (tasks) => tasks && withoutTask(tasks, checkinId),
    )
    const withoutCheckin = <Day extends DashboardSummary | undefined>(day: Day): Day =>
      day?.pendingCheckin?.checkInId === checkinId ? { ...day, pendingCheckin: null } : day
    queryClient.setQueriesData<DashboardSummary>({ queryKey: home }, withoutCheckin)
    // After a reload of this page, home begins with what the device has kept.
    await changeStored<DashboardSummary>(queryClient, [home], (state) => {
      state.data = withoutCheckin(state.data)
    })
    setTimeout(() => invalidate(queryClient, [center]), TASKS_DELAY)
  }

  return { settleTask }
}

/*
 * Holds the queries and writes behind a client's notification screens. Queries are cached under
 * keys from `queryKeys`, and each write lists the keys it makes stale. Where an answer may get
 * lost, snoozing looks for the task in the center, and a changed preference is compared with the
 * stored ones.
 */
import { useInfiniteQuery, useQuery, useQueryClient } from '@tanstack/vue-query'

import { createForeseenChanges } from '@/core/foreseenChanges'
import { isGone, sendSurely } from '@/core/lostAnswers'
import { refreshEvery, useWrite, waitForScreens } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ActionSnoozeResult, ClientNotificationCenter } from '@/domain/notification'

import { clientNotificationsApi, type PreferenceChange, type Snooze } from './clientApi'
import { MOST_NEWS } from './readMark'

const MINUTE = 60_000
const HISTORY_PAGE = 20
const RECENT_SHOWN = 10

const { my } = queryKeys

/** Loads all unread notifications, since closing the bell marks all of them as read. */
async function getWholeCenter(): Promise<ClientNotificationCenter> {
  const center = await clientNotificationsApi.getCenter(RECENT_SHOWN)
  // The first answer is enough for up to 10 unread notifications. With 35 unread, a second request
  // asks for 35; MOST_NEWS caps that number, so above it not all unread news is requested.
  if (center.unreadCount <= RECENT_SHOWN) return center
  return clientNotificationsApi.getCenter(Math.min(center.unreadCount, MOST_NEWS))
}

export const useMyNotificationCenter = () =>
  useQuery({
    queryKey: my.notificationCenter(),
    queryFn: getWholeCenter,
    refetchInterval: refreshEvery(MINUTE),
  })

export const useMyNotifications = () =>
  useInfiniteQuery({
    queryKey: my.notifications({ pageSize: HISTORY_PAGE }),
    queryFn: ({ pageParam }) => clientNotificationsApi.getHistory(pageParam, HISTORY_PAGE),
    initialPageParam: 1,
    // Undefined ends the list. With 45 items, page 2 covers 40 and leads to page 3; there 60 is
    // not below 45, so page 3 is the last.
    getNextPageParam: ({ page, totalCount }) =>
      page * HISTORY_PAGE < totalCount ? page + 1 : undefined,
  })

export const useMarkMyNotificationsRead = () =>
  useWrite({
    write: clientNotificationsApi.markAsRead,
    ifLost: 'looksItself',
    listStale: () => [my.notificationCenter(), ['my', 'notifications']],
    failure: null,
  })

/** Postpones a task. After a lost answer it succeeded if the task is no longer in the list. */
async function snooze(task: Snooze): Promise<ActionSnoozeResult> {
  // Returned unchanged if the answer is lost but the task turns out to be gone: no real result
  // exists then, and its absence counts as having been scheduled.
  let answer: ActionSnoozeResult = { outcome: 'Scheduled' }
  await sendSurely(
    async () => (answer = await clientNotificationsApi.snooze(task)),
    async () => isGone(task.notificationId, (await getWholeCenter()).actions),
  )
  return answer
}

export const useSnoozeMyNotificationAction = () =>
  useWrite({
    write: snooze,
    ifLost: 'looksItself',
    listStale: () => [my.notificationCenter()],
    failure: 'Не удалось перенести напоминание',
  })

export const useMyCheckinSchedules = () =>
  useQuery({
    queryKey: my.checkinSchedules(),
    queryFn: clientNotificationsApi.getSchedules,
    staleTime: MINUTE,
  })

export const useMyNotificationPreferences = () =>
  useQuery({
    queryKey: my.notificationPreferences(),
    queryFn: clientNotificationsApi.getPreferences,
    staleTime: 5 * MINUTE,
  })

/** Shows a changed preference at once; ignores further changes until the service has stored it. */
export function useUpdateNotificationPreference() {
  const queryClient = useQueryClient()
  const changes = createForeseenChanges<PreferenceChange>()
  // Schedules are listed too, because each carries whether external notifications are enabled.
  const keys = [my.notificationPreferences(), my.checkinSchedules()]
  const { mutateAsync } = useWrite({
    write: clientNotificationsApi.updatePreference,
    // Both the type and the value must match; finding the type alone would not show that the
    // change was stored.
    wasDone: async ({ notificationTypeId, isEnabled }) =>
      (await clientNotificationsApi.getPreferences()).some(
        (stored) =>
          stored.notificationTypeId === notificationTypeId && stored.isEnabled === isEnabled,
      ),
    listStale: () => keys,
  })

  async function update(change: PreferenceChange): Promise<void> {
    // A second call during a running change returns without writing or queuing anything, even if
    // it concerns another type.
    if (changes.list().length > 0) return
    await changes.showWhile(change, async () => {
      await mutateAsync(change).catch(() => undefined) // the write has shown the error
      // The foreseen value stays until this wait ends; dropping it right after the write could
      // briefly bring back the old setting from the cache. Since the error is caught above, the
      // wait also follows a failed write.
      await waitForScreens(queryClient, [my.notificationPreferences()])
    })
  }
  // The guard in `update` keeps at most one change in the list, so the first is the current one,
  // or undefined when nothing is being stored.
  return { update, getChange: () => changes.list()[0] }
}

import { useQuery } from '@tanstack/vue-query'

import { refreshEvery, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'

import { clientNotificationsApi } from './clientApi'

const CENTER_INTERVAL = 60_000

export const useMyNotificationCenter = () =>
  useQuery({
    queryKey: queryKeys.my.notificationCenter(),
    queryFn: clientNotificationsApi.getCenter,
    refetchInterval: refreshEvery(CENTER_INTERVAL),
  })

export const useMarkMyNotificationsRead = () =>
  useWrite(clientNotificationsApi.markAsRead, () => [
    queryKeys.my.notificationCenter(),
    ['my', 'notifications'],
  ])

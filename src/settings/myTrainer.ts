import { useQuery } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { apiClient, readJson } from '@/core/http'
import { queryKeys } from '@/core/queryKeys'

/** The data of a trainer that their clients can see. */
export interface MyTrainer {
  name: string
  avatarUrl: string | null
  /** The trainer's name in the messenger, without the leading "@". */
  telegramHandle: string | null
}

export const getMyTrainer = (): Promise<MyTrainer> => readJson(apiClient.get('my/trainer'))

const TEN_MINUTES = 600_000

export const useMyTrainer = (enabled: MaybeRefOrGetter<boolean> = true) =>
  useQuery({
    queryKey: queryKeys.my.trainer(),
    queryFn: getMyTrainer,
    staleTime: TEN_MINUTES,
    enabled: () => toValue(enabled),
  })

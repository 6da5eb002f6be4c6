import { useMutation, useQueryClient } from '@tanstack/vue-query'

import {
  invalidate,
  invalidateTwice,
  useQueryById,
  useWrite,
  type RecordId,
} from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewCheckinFeedback, TrainerCheckinSubmission } from '@/domain/checkin'
import { progressApi } from '@/progress/api'

/** When the service has taken weight, measurements and photos over into the client's progress. */
const PROGRESS_DELAY = 12_000

const ALL_CHECK_INS = ['checkins']

export const useCheckins = (clientId: RecordId) =>
  useQueryById(clientId, queryKeys.checkins.list, progressApi.getCheckins)

export const useCheckin = (id: RecordId) =>
  useQueryById(id, queryKeys.checkins.detail, progressApi.getCheckin)

interface OfCheckin<Data> {
  id: string
  data: Data
}

export function useSubmitCheckin() {
  const queryClient = useQueryClient()
  return useMutation({
    mutationFn: ({ id, data }: OfCheckin<TrainerCheckinSubmission>) =>
      progressApi.submitCheckin(id, data),
    onSuccess() {
      invalidate(queryClient, [ALL_CHECK_INS])
      invalidateTwice(queryClient, [['progress']], PROGRESS_DELAY)
    },
  })
}

export const useGiveCheckinFeedback = () =>
  useWrite(
    ({ id, data }: OfCheckin<NewCheckinFeedback>) => progressApi.giveFeedback(id, data),
    () => [ALL_CHECK_INS],
  )

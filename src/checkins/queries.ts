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

/** With them changes what waits for the trainer. */
const CHECK_INS_AND_WORK = [['checkins'], queryKeys.dashboard.all()]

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
      invalidate(queryClient, CHECK_INS_AND_WORK)
      invalidateTwice(queryClient, [['progress']], PROGRESS_DELAY)
    },
  })
}

export const useGiveCheckinFeedback = () =>
  useWrite(
    ({ id, data }: OfCheckin<NewCheckinFeedback>) => progressApi.giveFeedback(id, data),
    () => CHECK_INS_AND_WORK,
  )

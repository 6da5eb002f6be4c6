import { useQuery, useQueryClient } from '@tanstack/vue-query'

import { sendSurely } from '@/core/lostAnswers'
import {
  changeAnswer,
  invalidateTwice,
  useQueryById,
  useWrite,
  type RecordId,
} from '@/core/queryHooks'
import { listPracticeViews, queryKeys } from '@/core/queryKeys'
import {
  holdsSubmission,
  type Checkin,
  type CheckinSubmission,
  type NewCheckinFeedback,
  type TrainerCheckinSubmission,
} from '@/domain/checkin'
import { withoutCheckin, type TrainerDashboard } from '@/domain/trainerDashboard'

import { checkinsApi, myCheckinsApi } from './api'
import { useAnsweredTask } from './useAnsweredTask'

const { my } = queryKeys

/** Milliseconds until the service has copied weight, measurements and photos to the client's progress. */
const PROGRESS_DELAY = 12_000

/** Keys of check-ins and of the views that count the trainer's open work. */
const CHECK_INS_AND_WORK = [['checkins'], ...listPracticeViews()]

interface OfCheckin<Data> {
  id: string
  data: Data
}

export const useCheckins = (clientId: RecordId) =>
  useQueryById(clientId, queryKeys.checkins.list, checkinsApi.getCheckins)

export const useCheckin = (id: RecordId) =>
  useQueryById(id, queryKeys.checkins.detail, checkinsApi.getCheckin)

export function useSubmitCheckin() {
  const queryClient = useQueryClient()
  return useWrite(
    async ({ id, data }: OfCheckin<TrainerCheckinSubmission>) => {
      await sendSurely(
        () => checkinsApi.submitCheckin(id, data),
        () => checkinsApi.getCheckin(id),
        (checkin) => holdsSubmission(checkin, data),
      )
      invalidateTwice(queryClient, [['progress']], PROGRESS_DELAY)
    },
    () => CHECK_INS_AND_WORK,
    'Не удалось отправить чек-ин',
  )
}

export function useGiveCheckinFeedback() {
  const queryClient = useQueryClient()
  return useWrite(
    async ({ id, data }: OfCheckin<NewCheckinFeedback>) => {
      await sendSurely(
        () => checkinsApi.giveFeedback(id, data),
        () => checkinsApi.getCheckin(id),
        ({ feedback }) => feedback?.text === data.text,
      )
      // Update the cache at once: the trainer returns to the start page before it has been reloaded.
      queryClient.setQueriesData<TrainerDashboard>(
        { queryKey: queryKeys.dashboard.summary() },
        (dashboard) => dashboard && withoutCheckin(dashboard, id),
      )
    },
    () => CHECK_INS_AND_WORK,
  )
}

export const useMyCheckin = (id: RecordId) =>
  useQueryById(id, my.checkinDetail, myCheckinsApi.getMyCheckin)

export const useMyCheckinHistory = () =>
  useQuery({
    queryKey: my.checkinHistory(),
    queryFn: ({ signal }) => myCheckinsApi.getMyCheckins(signal),
  })

/** Sends a client's check-in and shows errors itself. Reloads it even then: it may have been sent. */
export function useSubmitMyCheckin() {
  const queryClient = useQueryClient()
  const { settleTask } = useAnsweredTask()
  return useWrite(
    async ({ id, data }: OfCheckin<CheckinSubmission>) => {
      await sendSurely(
        () => myCheckinsApi.submitMyCheckin(id, data),
        () => myCheckinsApi.getMyCheckin(id),
        (checkin) => holdsSubmission(checkin, data),
      )
      await settleTask(id)
      // Mark it as sent in the cache: opened again before the reload, it must not show the form.
      changeAnswer<Checkin>(queryClient, my.checkinDetail(id), (checkin) => ({
        ...checkin,
        status: 'submitted',
      }))
      const progress = [my.weights(), my.weightTrend(), my.measurements(), my.photos()]
      invalidateTwice(queryClient, progress, PROGRESS_DELAY)
    },
    () => [['my', 'checkin'], my.checkinHistory(), my.dashboard(), my.checkinSchedules()],
    'Ошибка отправки чек-ина',
  )
}

export function useMarkCheckinFeedbackViewed() {
  const queryClient = useQueryClient()
  return useWrite(
    async (id: string) => {
      await myCheckinsApi.markMyCheckinFeedbackViewed(id)
      // Update the cached copy too, since the page may be closed before the reload.
      changeAnswer<Checkin>(queryClient, my.checkinDetail(id), (checkin) => ({
        ...checkin,
        feedback: checkin.feedback && {
          ...checkin.feedback,
          viewedOnUtc: new Date().toISOString(),
        },
      }))
    },
    (id) => [my.checkinDetail(id)],
  )
}

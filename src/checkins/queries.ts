import { useQuery, useQueryClient } from '@tanstack/vue-query'

import {
  changeAnswer,
  changeAnswers,
  invalidate,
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
import { isGiven } from '@/domain/workout'
import { useShowWeight } from '@/measurements/sentWeight'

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
  return useWrite({
    write: ({ id, data }: OfCheckin<TrainerCheckinSubmission>) =>
      checkinsApi.submitCheckin(id, data),
    wasDone: async ({ id, data }) => holdsSubmission(await checkinsApi.getCheckin(id), data),
    whenDone: () => invalidateTwice(queryClient, [['progress']], PROGRESS_DELAY),
    listStale: () => CHECK_INS_AND_WORK,
    failure: 'Не удалось отправить чек-ин',
  })
}

export function useGiveCheckinFeedback() {
  const queryClient = useQueryClient()
  return useWrite({
    write: ({ id, data }: OfCheckin<NewCheckinFeedback>) => checkinsApi.giveFeedback(id, data),
    wasDone: async ({ id, data }) => isGiven(data, (await checkinsApi.getCheckin(id))?.feedback),
    // The trainer returns to the start page before it has been reloaded.
    whenDone: ({ id }) =>
      changeAnswers<TrainerDashboard>(queryClient, queryKeys.dashboard.summary(), (dashboard) =>
        withoutCheckin(dashboard, id),
      ),
    listStale: () => CHECK_INS_AND_WORK,
  })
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
  const showWeight = useShowWeight()
  return useWrite({
    write: ({ id, data }: OfCheckin<CheckinSubmission>) => myCheckinsApi.submitMyCheckin(id, data),
    wasDone: async ({ id, data }) => holdsSubmission(await myCheckinsApi.getMyCheckin(id), data),
    async whenDone({ id, data }) {
      await settleTask(id)
      if (data.weight !== null) showWeight(data.weight, PROGRESS_DELAY)
      // Mark it as sent in the cache: opened again before the reload, it must not show the form.
      changeAnswer<Checkin>(queryClient, my.checkinDetail(id), (checkin) => ({
        ...checkin,
        status: 'submitted',
      }))
      const copied = [my.weights(), my.weightTrend(), my.measurements(), my.photos()]
      invalidateTwice(queryClient, [...copied, my.dashboard()], PROGRESS_DELAY)
    },
    listStale: () => [
      ['my', 'checkin'],
      my.checkinHistory(),
      my.dashboard(),
      my.checkinSchedules(),
    ],
    failure: 'Ошибка отправки чек-ина',
  })
}

export function useMarkCheckinFeedbackViewed() {
  const queryClient = useQueryClient()
  return useWrite({
    write: myCheckinsApi.markMyCheckinFeedbackViewed,
    ifLost: 'looksItself',
    whenDone(id) {
      // Update the cached copy too, since the page may be closed before the reload.
      changeAnswer<Checkin>(queryClient, my.checkinDetail(id), (checkin) => ({
        ...checkin,
        feedback: checkin.feedback && {
          ...checkin.feedback,
          viewedOnUtc: new Date().toISOString(),
        },
      }))
      // Not after a failure: the next reading is the next try.
      invalidate(queryClient, [my.checkinDetail(id)])
    },
    failure: null,
  })
}

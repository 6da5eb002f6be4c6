import { useQueryClient } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { persistQueryByKey } from '@/core/queryPersistence'
import type { AssignedProgram, WorkoutDeload } from '@/domain/program'
import type { WorkoutDaySummary, WorkoutFeedback } from '@/domain/workout'

import { clientWorkoutsApi, workoutsApi } from './api'
import type { WorkoutScope } from './scope'

type Session = Pick<WorkoutDeload, 'trainingDayId' | 'recordedDate'>

/** Turns a workout's deload on and off. Not queued: without a connection it fails with a message. */
export function useDeload(scope: WorkoutScope) {
  const queryClient = useQueryClient()
  const api = workoutsApi(scope)

  /** Updates the cached program before it is reloaded, since the weights on screen depend on it. */
  async function setDeloads(
    programId: string,
    { trainingDayId, recordedDate }: Session,
    now: WorkoutDeload[],
  ) {
    const queryKey = scope.keys.program(programId)
    queryClient.setQueryData<AssignedProgram>(queryKey, (program) => {
      if (!program) return undefined
      const others = (program.workoutDeloads ?? []).filter(
        (deload) => deload.trainingDayId !== trainingDayId || deload.recordedDate !== recordedDate,
      )
      return { ...program, workoutDeloads: [...others, ...now] }
    })
    await persistQueryByKey(queryKey, queryClient)
  }

  const listStale = ({ programId }: { programId: string }) => [scope.keys.program(programId)]
  return {
    start: useWrite({
      write: async ({ programId, ...deload }: WorkoutDeload & { programId: string }) => {
        await api.startDeload(programId, deload)
        await setDeloads(programId, deload, [deload])
      },
      ifLost: 'looksItself',
      listStale,
      failure: 'Не удалось включить разгрузочную тренировку',
    }),
    end: useWrite({
      write: async ({ programId, ...session }: Session & { programId: string }) => {
        await api.endDeload(programId, session)
        await setDeloads(programId, session, [])
      },
      ifLost: 'looksItself',
      listStale,
      failure: 'Не удалось отменить разгрузочную тренировку',
    }),
  }
}

interface StoredVideo {
  programId: string
  trainingDayId: string
  resultId: string
  attachmentId: string
}

export const useRemoveVideo = (scope: WorkoutScope) =>
  useWrite({
    write: ({ resultId, attachmentId }: StoredVideo) =>
      workoutsApi(scope).removeVideo(resultId, attachmentId),
    ifLost: 'looksItself',
    listStale: ({ programId, trainingDayId }) => [
      scope.keys.dayResults(programId, trainingDayId),
      scope.keys.daySummaries(programId, trainingDayId),
    ],
    failure: 'Не удалось удалить видео',
  })

interface Answer extends WorkoutFeedback {
  resultId: string
}

const withAnswer = (summary: WorkoutDaySummary, { resultId, text, mediaUrls }: Answer) => ({
  ...summary,
  exercises: summary.exercises.map((exercise) => {
    if (exercise.workoutResultId !== resultId) return exercise
    // Only the service knows the URLs of new media; the next reload brings them.
    const kept = mediaUrls ? [] : exercise.feedback?.mediaUrls
    return { ...exercise, feedback: { text, mediaUrls: kept } }
  }),
})

/** Saves the trainer's feedback on a result. */
export function useAnswerResult() {
  const queryClient = useQueryClient()
  const { workouts, workoutLaunch } = queryKeys
  return useWrite({
    write: async (answer: Answer) => {
      const { resultId, ...feedback } = answer
      await clientWorkoutsApi.answerResult(resultId, feedback)
      queryClient.setQueriesData<WorkoutDaySummary | null>(
        { queryKey: [...workouts.all(), 'day-summary'] },
        (summary) => summary && withAnswer(summary, answer),
      )
    },
    ifLost: 'looksItself',
    listStale: () => [workouts.all(), workoutLaunch.data()],
  })
}

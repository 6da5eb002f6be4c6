import { useQueryClient } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { persistQueryByKey } from '@/core/queryPersistence'
import type { AssignedProgram, WorkoutDeload } from '@/domain/program'

import { workoutsApi } from './api'
import type { WorkoutScope } from './scope'

type Session = Pick<WorkoutDeload, 'trainingDayId' | 'recordedDate'>

/** These need the service: their failure is shown, and nothing is kept for later. */
export function useDeload(scope: WorkoutScope) {
  const queryClient = useQueryClient()
  const api = workoutsApi(scope)

  /** At once: the weights on screen follow it. */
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
    start: useWrite(
      async ({ programId, ...deload }: WorkoutDeload & { programId: string }) => {
        await api.startDeload(programId, deload)
        await setDeloads(programId, deload, [deload])
      },
      listStale,
      'Не удалось включить разгрузочную тренировку',
    ),
    end: useWrite(
      async ({ programId, ...session }: Session & { programId: string }) => {
        await api.endDeload(programId, session)
        await setDeloads(programId, session, [])
      },
      listStale,
      'Не удалось отменить разгрузочную тренировку',
    ),
  }
}

interface StoredVideo {
  programId: string
  trainingDayId: string
  resultId: string
  attachmentId: string
}

export const useRemoveVideo = (scope: WorkoutScope) =>
  useWrite(
    ({ resultId, attachmentId }: StoredVideo) =>
      workoutsApi(scope).removeVideo(resultId, attachmentId),
    ({ programId, trainingDayId }) => [
      scope.keys.dayResults(programId, trainingDayId),
      scope.keys.daySummaries(programId, trainingDayId),
    ],
    'Не удалось удалить видео',
  )

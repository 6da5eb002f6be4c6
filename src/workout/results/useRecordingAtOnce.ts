import { useQueryClient } from '@tanstack/vue-query'

import { isOffline } from '@/core/connectivity'
import { ApiError, ExplainedError } from '@/core/errors'
import type { Path } from '@/core/path'
import { invalidate } from '@/core/queryHooks'
import { listOwnExercises } from '@/core/queryKeys'
import { areSameSets, type WorkoutResult } from '@/domain/workout'

import { isRetryableWorkoutError } from '../adHoc/api'
import { workoutsApi } from '../api'
import type { WorkoutScope } from '../scope'
import type { ResultWrite, WriteBody } from './queuedWrite'
import { readStoredResults } from './readStoredResults'
import { useResultWrites } from './resultWrites'
import { refreshWorkouts } from './staleKeys'

const OFFLINE = 'Замена из библиотеки записывается только при связи с сервером'
const UNCLEAR =
  'Связь прервалась. Записано ли упражнение, станет видно, как только она восстановится.'
const RECORDED_ELSEWHERE = 'Упражнение уже записано ранее. Показан сохранённый результат.'

const isConflict = (error: unknown): boolean => error instanceof ApiError && error.isConflict

/**
 * Compares exercise names and not ids, since the service copies base exercises into the trainer's library
 * under a new id. Sets must match, as they may have been changed after an earlier try.
 */
const isRecordOf = (result: WorkoutResult, { performedExercise, sets }: WriteBody): boolean =>
  result.performedExercise?.exerciseName === performedExercise?.exerciseName &&
  (!sets || areSameSets(sets, result.sets))

/**
 * Records a trainer's pick from the library, which the service adds to the program's alternatives, so it
 * can't be queued. Repeating it after a lost answer is safe: an exercise has one result per date.
 */
export function useRecordingAtOnce(scope: WorkoutScope) {
  const queryClient = useQueryClient()
  const writes = useResultWrites()

  async function findStored(body: WriteBody): Promise<WorkoutResult | undefined> {
    const { programId = '', trainingDayId = '', exerciseEntryId, recordedDate } = body
    try {
      const results = await readStoredResults(queryClient, scope, programId, trainingDayId)
      return results.find(
        (result) =>
          result.exerciseEntryId === exerciseEntryId && result.recordedDate === recordedDate,
      )
    } catch {
      throw new ExplainedError(UNCLEAR)
    }
  }

  /** Rethrows the error unless the day's results show that the exercise was recorded. */
  async function clearUp(error: unknown, body: WriteBody): Promise<void> {
    if (!isRetryableWorkoutError(error) && !isConflict(error)) throw error
    const stored = await findStored(body)
    if (!stored) throw error
    if (!isRecordOf(stored, body)) throw new ExplainedError(RECORDED_ELSEWHERE)
  }

  async function send(path: Path, body: WriteBody): Promise<void> {
    const opId = crypto.randomUUID()
    const capturedAt = new Date().toISOString()
    const marks = { clientCapturedAtUtc: capturedAt, clientOperationId: opId }
    let serverId: string | undefined
    try {
      serverId = await workoutsApi(scope).record(path, { ...body, ...marks })
    } catch (error) {
      return clearUp(error, body)
    }
    const op: ResultWrite = {
      opId,
      method: 'POST',
      path,
      body,
      capturedAt,
      status: 'syncing',
      lastError: null,
    }
    await writes.keepDelivered({ op, serverId: serverId ?? '' }, true)
  }

  return async (path: Path, body: WriteBody): Promise<void> => {
    if (isOffline()) throw new ExplainedError(OFFLINE)
    try {
      await send(path, body)
    } finally {
      const { programId = '', trainingDayId = '' } = body
      refreshWorkouts(queryClient, { scope: scope.name, programId, trainingDayId })
      invalidate(queryClient, listOwnExercises())
    }
  }
}

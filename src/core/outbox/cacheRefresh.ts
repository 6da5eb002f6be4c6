import type { QueryClient, QueryKey } from '@tanstack/vue-query'

import { queryKeys } from '../queryKeys'
import { draftIdOfOp } from './drain'
import { isRecord, type OutboxOp } from './types'

export interface WorkoutCacheScope {
  /** Who recorded, and for whom: a client, a trainer for a client, a trainer for themself. */
  scope: 'client' | 'trainer' | 'self'
  programId: string
  trainingDayId: string
}

const { clientDrafts, clients, dashboard, effectivePreviousResults, food } = queryKeys
const { my, programs, selfTraining, workoutLaunch, workouts } = queryKeys

const KEYS: Record<WorkoutCacheScope['scope'], (programId: string, dayId: string) => QueryKey[]> = {
  client: (programId, dayId) => [
    my.workoutResults(programId, dayId),
    my.daySummaryPrefix(programId, dayId),
    my.dayDates(programId, dayId),
    my.programDaysStatus(programId),
    my.dashboard(),
    my.program(),
    my.strengthExercises(),
    ['my', 'strength'],
    food.diary.all(),
  ],
  self: (programId, dayId) => [
    selfTraining.dayResults(programId, dayId),
    selfTraining.daySummaryPrefix(programId, dayId),
    selfTraining.program(),
    selfTraining.history(),
    selfTraining.programDetail(programId),
    selfTraining.strengthExercises(),
    ['self-training', 'strength'],
    food.self.all(),
  ],
  trainer: (programId, dayId) => [
    workouts.results(programId, dayId),
    workouts.daySummaryPrefix(programId, dayId),
    workouts.dayDates(programId, dayId),
    workouts.all(),
    workoutLaunch.data(),
    programs.assignedDetail(programId),
    dashboard.data(),
    ['progress', 'strength'],
    ['food-diary', 'week-adherence'],
    ['food-diary', 'summary'],
    food.trainer.all(),
  ],
}

function invalidate(queryClient: QueryClient, keys: QueryKey[]): void {
  for (const queryKey of keys) void queryClient.invalidateQueries({ queryKey })
}

/** Everything that shows or counts the results of a training day. */
export function invalidateWorkoutQueries(
  queryClient: QueryClient,
  { scope, programId, trainingDayId }: WorkoutCacheScope,
): void {
  invalidate(queryClient, [
    effectivePreviousResults.program(programId),
    ...KEYS[scope](programId, trainingDayId),
  ])
}

function findWorkoutScope(path: string): WorkoutCacheScope['scope'] | undefined {
  if (path.startsWith('my-training/workout-results')) return 'self'
  if (path.startsWith('my/workout-results')) return 'client'
  return path.startsWith('workout-results') ? 'trainer' : undefined
}

/** The server has taken a write: what was read before is out of date. */
export function invalidateAfterSync(queryClient: QueryClient, op: OutboxOp): void {
  if (op.path.startsWith('client-drafts')) {
    const draftId = draftIdOfOp(op)
    const detail = draftId ? [clientDrafts.detail(draftId)] : []
    invalidate(queryClient, [clientDrafts.all(), ...detail, clients.all()])
    return
  }
  const scope = findWorkoutScope(op.path)
  if (!scope || !isRecord(op.body)) return
  const { programId, trainingDayId } = op.body
  if (typeof programId !== 'string' || typeof trainingDayId !== 'string') return
  invalidateWorkoutQueries(queryClient, { scope, programId, trainingDayId })
}

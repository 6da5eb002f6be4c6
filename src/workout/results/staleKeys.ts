/*
 * Turns a recorded training day into the query keys whose cached data the new result makes
 * outdated, and passes them on for refreshing in all tabs. The scope selects one function from a
 * table, and the program and day ids fill in the keys that are tied to them. The previous results
 * of the program are added in front whatever the scope is.
 */
import type { QueryClient, QueryKey } from '@tanstack/vue-query'

import { refreshInAllTabs } from '@/core/outbox'
import { listPracticeViews, queryKeys } from '@/core/queryKeys'

import type { WorkoutScopeName } from '../paths'

interface RecordedDay {
  scope: WorkoutScopeName
  programId: string
  trainingDayId: string
}

const { effectivePreviousResults, food } = queryKeys
const { my, programs, selfTraining, workouts } = queryKeys

/**
 * The Record type makes the compiler demand a list for each scope name. A view that shows results
 * but is missing from its list can go on showing cached data after a record.
 */
const KEYS: Record<WorkoutScopeName, (programId: string, dayId: string) => QueryKey[]> = {
  client: (programId, dayId) => [
    my.workoutResults(programId, dayId),
    my.daySummaryPrefix(programId, dayId),
    my.dayDates(programId, dayId),
    my.programDaysStatus(programId),
    my.dashboard(),
    my.program(),
    my.strengthExercises(),
    ['my', 'strength'],
    ['progress'],
    food.diary.all(),
  ],
  self: (programId, dayId) => [
    selfTraining.dayResults(programId, dayId),
    selfTraining.daySummaryPrefix(programId, dayId),
    selfTraining.dayDates(programId, dayId),
    selfTraining.program(),
    selfTraining.history(),
    selfTraining.programDetail(programId),
    selfTraining.strengthExercises(),
    ['self-training', 'strength'],
    ['progress', 'cardio'],
    ['progress', 'mobility'],
    food.self.all(),
  ],
  // Unlike the other lists, this one spreads listPracticeViews(), which returns several keys and
  // not one.
  trainer: (programId, dayId) => [
    workouts.results(programId, dayId),
    workouts.daySummaryPrefix(programId, dayId),
    workouts.dayDates(programId, dayId),
    workouts.all(),
    programs.assignedDetail(programId),
    ...listPracticeViews(),
    ['progress', 'strength'],
    ['progress', 'cardio'],
    ['progress', 'mobility'],
    ['food-diary', 'week-adherence'],
    ['food-diary', 'summary'],
    food.trainer.all(),
  ],
}

/** Keys of all queries that show or count the results of a training day. */
export const listKeysOfResults = ({ scope, programId, trainingDayId }: RecordedDay): QueryKey[] => [
  effectivePreviousResults.program(programId),
  ...KEYS[scope](programId, trainingDayId),
]

/** Call after a result was recorded directly, not through the queue. */
export const refreshWorkouts = (queryClient: QueryClient, day: RecordedDay): void =>
  refreshInAllTabs(queryClient, listKeysOfResults(day))

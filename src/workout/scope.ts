import type { QueryKey } from '@tanstack/vue-query'

import { pathTo, type Path } from '@/core/path'
import { queryKeys } from '@/core/queryKeys'

import { WORKOUT_PATHS, type WorkoutScopeName } from './paths'

type DayKey = (programId: string, dayId: string) => QueryKey

/** All that differs between those who record workouts; what they do is the same. */
export interface WorkoutScope {
  name: WorkoutScopeName
  paths: {
    /** Under which results are read and changed. */
    results: Path
    dayResults: (programId: string, dayId: string) => Path
    /** Where a new result is sent. */
    record: Path
    /** Under which the program lies. */
    programs: Path
  }
  keys: {
    dayResults: DayKey
    daySummary: (programId: string, dayId: string, date: string) => QueryKey
    /** Those of all dates. */
    daySummaries: DayKey
    dayDates: DayKey
    program: (programId: string) => QueryKey
  }
  /** Exercises can be put off to the end. */
  canDefer: boolean
  /** Who may replace an exercise by any other: clients by the program's leave, trainers as they like. */
  freeSubstitution: 'by-leave' | 'always' | 'never'
  /** Who hears of a deload: before and after it was chosen. */
  deloadNews: { willTell: string; hasTold: string }
}

const { my, programs, workouts } = queryKeys

/** Clients, for themselves. */
export const clientScope: WorkoutScope = {
  name: 'client',
  paths: {
    ...WORKOUT_PATHS.client,
    record: WORKOUT_PATHS.client.results,
    programs: pathTo`my/program`,
  },
  keys: {
    dayResults: my.workoutResults,
    daySummary: my.daySummary,
    daySummaries: my.daySummaryPrefix,
    dayDates: my.dayDates,
    program: my.programDetail,
  },
  canDefer: true,
  freeSubstitution: 'by-leave',
  deloadNews: {
    willTell: 'Тренер получит уведомление.',
    hasTold: 'Тренер получил уведомление.',
  },
}

/** Trainers, for a client. */
export const trainerScope: WorkoutScope = {
  name: 'trainer',
  paths: {
    ...WORKOUT_PATHS.trainer,
    record: pathTo`${WORKOUT_PATHS.trainer.results}/by-trainer`,
    programs: pathTo`programs`,
  },
  keys: {
    dayResults: workouts.results,
    daySummary: workouts.daySummary,
    daySummaries: workouts.daySummaryPrefix,
    dayDates: workouts.dayDates,
    program: programs.assignedDetail,
  },
  canDefer: false,
  freeSubstitution: 'always',
  deloadNews: {
    willTell: 'Клиенту будет отправлено уведомление.',
    hasTold: 'Клиенту отправлено уведомление.',
  },
}

/** Trainers who enter a client's results without training them at the time. */
export const enteringScope: WorkoutScope = {
  ...trainerScope,
  paths: { ...trainerScope.paths, record: WORKOUT_PATHS.trainer.results },
  freeSubstitution: 'never',
}

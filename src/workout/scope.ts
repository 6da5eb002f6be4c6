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
    /** Under which it is told when a training day was recorded, and what was done then. */
    history: Path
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
  /** Somebody else plans, and may change the plan between two workouts. */
  hasPlanNews: boolean
  /** Who hears of a deload, if anybody does: before and after it was chosen. */
  deloadNews: { willTell: string; hasTold: string }
  /** Whose workout a rest belongs to, and what it is called when the training day has no name. */
  rest: { ownerOf: (clientId?: string) => string; label: string }
  /** How the athlete's notes are called. */
  noteLabel: string
  /** Results can be answered. */
  canAnswer: boolean
}

const { my, programs, selfTraining, workouts } = queryKeys

/** Clients, for themselves. */
export const clientScope: WorkoutScope = {
  name: 'client',
  paths: {
    ...WORKOUT_PATHS.client,
    history: WORKOUT_PATHS.client.results,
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
  hasPlanNews: true,
  deloadNews: {
    willTell: 'Тренер получит уведомление.',
    hasTold: 'Тренер получил уведомление.',
  },
  rest: { ownerOf: () => 'client-self', label: 'Моя тренировка' },
  noteLabel: 'Заметка',
  canAnswer: false,
}

/** Trainers, for a client. */
export const trainerScope: WorkoutScope = {
  name: 'trainer',
  paths: {
    ...WORKOUT_PATHS.trainer,
    history: WORKOUT_PATHS.trainer.results,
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
  hasPlanNews: true,
  deloadNews: {
    willTell: 'Клиенту будет отправлено уведомление.',
    hasTold: 'Клиенту отправлено уведомление.',
  },
  rest: { ownerOf: (clientId) => `client:${clientId}`, label: 'Тренировка клиента' },
  noteLabel: 'Заметка клиента',
  canAnswer: true,
}

/** Trainers who enter a client's results without training them at the time. */
export const enteringScope: WorkoutScope = {
  ...trainerScope,
  paths: { ...trainerScope.paths, record: WORKOUT_PATHS.trainer.results },
  freeSubstitution: 'never',
}

/** Trainers, for themselves. */
export const selfScope: WorkoutScope = {
  name: 'self',
  paths: {
    ...WORKOUT_PATHS.self,
    history: WORKOUT_PATHS.trainer.results, // it knows all programs of a trainer
    record: WORKOUT_PATHS.self.results,
    programs: pathTo`my-training`,
  },
  keys: {
    dayResults: selfTraining.dayResults,
    daySummary: selfTraining.daySummary,
    daySummaries: selfTraining.daySummaryPrefix,
    dayDates: selfTraining.dayDates,
    program: selfTraining.programDetail,
  },
  canDefer: false,
  freeSubstitution: 'always',
  hasPlanNews: false,
  deloadNews: { willTell: '', hasTold: '' },
  rest: { ownerOf: () => 'self', label: 'Личная тренировка' },
  noteLabel: 'Заметка',
  canAnswer: false,
}

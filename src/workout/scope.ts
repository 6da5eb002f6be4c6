import type { QueryKey } from '@tanstack/vue-query'

import { pathTo, type Path } from '@/core/path'
import { queryKeys } from '@/core/queryKeys'

import { WORKOUT_PATHS, type WorkoutScopeName } from './paths'

type DayKey = (programId: string, dayId: string) => QueryKey

/** Everything that differs between clients and trainers who record workouts. */
export interface WorkoutScope {
  name: WorkoutScopeName
  paths: {
    /** For reading and changing results. */
    results: Path
    dayResults: (programId: string, dayId: string) => Path
    /** For reading the dates of a training day and the summary of each. */
    history: Path
    /** For sending new results. */
    record: Path
    /** For reading programs and changing their deloads. */
    programs: Path
  }
  keys: {
    dayResults: DayKey
    daySummary: (programId: string, dayId: string, date: string) => QueryKey
    /** The summaries of all dates of a training day. */
    daySummaries: DayKey
    dayDates: DayKey
    program: (programId: string) => QueryKey
  }
  /** The athlete is a client of the signed-in trainer, so uploaded videos must name that client. */
  isForClient: boolean
  /** Exercises can be moved to the end of the workout. */
  canDefer: boolean
  /** Replacing an exercise by any other: 'by-leave' only if the program permits it. */
  freeSubstitution: 'by-leave' | 'always' | 'never'
  /** Points out targets that were changed since the last workout. */
  hasPlanNews: boolean
  /** Says who is notified of a deload: before and after it is chosen. */
  deloadNews: { willTell: string; hasTold: string }
  /** The rest timer's owner, and its label when the training day has no name. */
  rest: { ownerOf: (clientId?: string) => string; label: string }
  /** The heading of the athlete's notes. */
  noteLabel: string
  /** Trainers can give feedback on results. */
  canAnswer: boolean
}

const { my, programs, selfTraining, workouts } = queryKeys

/** Clients record their own workouts. */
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
  isForClient: false,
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

/** Trainers record a client's workout during the training. */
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
  isForClient: true,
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

/** Trainers enter a client's results afterwards. */
export const enteringScope: WorkoutScope = {
  ...trainerScope,
  paths: { ...trainerScope.paths, record: WORKOUT_PATHS.trainer.results },
  freeSubstitution: 'never',
}

/** Trainers record their own workouts. */
export const selfScope: WorkoutScope = {
  name: 'self',
  paths: {
    ...WORKOUT_PATHS.self,
    history: WORKOUT_PATHS.trainer.results, // serves a trainer's own programs too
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
  isForClient: false,
  canDefer: false,
  freeSubstitution: 'always',
  hasPlanNews: false,
  deloadNews: { willTell: '', hasTold: '' },
  rest: { ownerOf: () => 'self', label: 'Личная тренировка' },
  noteLabel: 'Заметка',
  canAnswer: true,
}

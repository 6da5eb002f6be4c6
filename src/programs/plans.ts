import type { QueryKey } from '@tanstack/vue-query'

import { queryKeys } from '@/core/queryKeys'

import { programsApi } from './api'
import { selfProgramsApi } from './selfProgramsApi'
import { templatesApi } from './templatesApi'

/**
 * All that differs between the plans that hold training days; what a trainer does with these is the
 * same.
 */
export interface PlanScope {
  api: typeof programsApi | typeof templatesApi | typeof selfProgramsApi
  toKey: (id: string) => QueryKey
  /** Other answers that tell of its days. */
  others: readonly QueryKey[]
  /** The launch of workouts tells of its days too. */
  isLaunched: boolean
  /** Weight, effort and heart rate; a template gets them with its client. */
  hasLoads: boolean
  picker: {
    /** Exercises of the base library may be chosen as well as the trainer's own. */
    hasBaseLibrary: boolean
    /** What is said where there are no exercises at all; the way to the library stands below. */
    nothingThere: string | null
    nothingFound: string
  }
  /** What the trainer is told before an alternative becomes the main exercise. */
  alternatives: { promotion: string } | null
  /** The trainer's notes on exercises: beside the comments for the client, or saved with the sets. */
  notes: 'with-comments' | 'with-sets' | null
  hasResults: boolean
  canMoveDays: boolean
  canDuplicateDays: boolean
  /** The only day stays. */
  needsDay: boolean
  /** A day's new name takes its schedule along. */
  sendsWholeDay: boolean
  rescheduling: { success?: string; failure: string }
}

const { analytics, food, programs, selfTraining, workoutFeed, workoutLaunch } = queryKeys

/** Lists of all programs tell how far each has come. */
const PROGRAM_LISTS: QueryKey[] = ['active', 'drafts', 'archive'].map((list) => [
  ...programs.all(),
  list,
])

const PROGRAM_RESCHEDULING = {
  success: 'Расписание дня обновлено',
  failure: 'Не удалось изменить расписание дня',
}

export const clientPlans = {
  api: programsApi,
  toKey: programs.assignedDetail,
  others: [workoutLaunch.data(), workoutFeed.all(), analytics.data(), ...PROGRAM_LISTS],
  isLaunched: true,
  hasLoads: true,
  picker: { hasBaseLibrary: true, nothingThere: null, nothingFound: 'Упражнения не найдены' },
  alternatives: {
    promotion:
      'станет основным упражнением в программе клиента. Текущая программа изменится только после этого действия.',
  },
  notes: 'with-comments',
  hasResults: true,
  canMoveDays: true,
  canDuplicateDays: false,
  needsDay: false,
  sendsWholeDay: true,
  rescheduling: PROGRAM_RESCHEDULING,
} satisfies PlanScope

export const templatePlans = {
  api: templatesApi,
  toKey: programs.templateDetail,
  others: [programs.list({}).slice(0, -1)], // with whatever filters
  isLaunched: false,
  hasLoads: false,
  picker: {
    hasBaseLibrary: true,
    nothingThere: 'Библиотека упражнений пуста',
    nothingFound: 'Ничего не найдено',
  },
  alternatives: {
    promotion:
      'станет основным упражнением в шаблоне. Текущий основной вариант перейдёт в альтернативы.',
  },
  notes: 'with-sets',
  hasResults: false,
  canMoveDays: true,
  canDuplicateDays: true,
  needsDay: true,
  sendsWholeDay: false,
  rescheduling: { failure: 'Не удалось обновить тренировочный день' },
} satisfies PlanScope

/** Trainers need no guidance from themselves. */
export const selfPlans = {
  api: selfProgramsApi,
  toKey: selfTraining.programDetail,
  others: [selfTraining.history(), food.self.all(), ...PROGRAM_LISTS],
  isLaunched: false,
  hasLoads: true,
  picker: {
    hasBaseLibrary: false,
    nothingThere: 'Упражнения не найдены',
    nothingFound: 'Упражнения не найдены',
  },
  alternatives: null,
  notes: null,
  hasResults: false,
  canMoveDays: false,
  canDuplicateDays: true,
  needsDay: true,
  sendsWholeDay: true,
  rescheduling: PROGRAM_RESCHEDULING,
} satisfies PlanScope

/** Plans that somebody trains by. */
export type ProgramScope = typeof clientPlans | typeof selfPlans

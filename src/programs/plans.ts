import type { QueryKey } from '@tanstack/vue-query'

import { queryKeys } from '@/core/queryKeys'

import { programsApi } from './api'
import { selfProgramsApi } from './selfProgramsApi'
import { templatesApi } from './templatesApi'

/** The differences between clients' programs, own programs and templates, which share the day editor. */
export interface PlanScope {
  api: typeof programsApi | typeof templatesApi | typeof selfProgramsApi
  toKey: (id: string) => QueryKey
  /** Other queries whose answers contain the plan's days. */
  others: readonly QueryKey[]
  /** Whether `workout-launch` contains the plan's days, which then follow the plan. */
  isLaunched: boolean
  /** Whether there are fields for weight, effort and heart rate. Templates have none. */
  hasLoads: boolean
  picker: {
    /** Whether the picker also offers the base library. */
    hasBaseLibrary: boolean
    /** The text for an empty exercise library; null without such a text. */
    nothingThere: string | null
    nothingFound: string
  }
  /** `promotion` is the text of the question before an alternative becomes the main exercise. */
  alternatives: { promotion: string } | null
  /** Whether the trainer's notes are edited beside the client's comments or with the sets. */
  notes: 'with-comments' | 'with-sets' | null
  hasResults: boolean
  canMoveDays: boolean
  canDuplicateDays: boolean
  /** Whether the last remaining day can't be deleted. */
  needsDay: boolean
  /** Whether renaming a day must also send its schedule. */
  sendsWholeDay: boolean
  rescheduling: { success?: string; failure: string }
}

const { analytics, food, programs, selfTraining, workoutFeed } = queryKeys

/** Lists of all programs, which show their progress. */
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
  others: [workoutFeed.all(), analytics.data(), ...PROGRAM_LISTS],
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
  others: [programs.list({}).slice(0, -1)], // the prefix of the lists' keys, whatever the filters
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

/** Own programs have no comments and notes. */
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

/** Programs, unlike templates. */
export type ProgramScope = typeof clientPlans | typeof selfPlans

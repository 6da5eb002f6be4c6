import { queryKeys } from '@/core/queryKeys'
import { addDay, removeDay, reorderDays, updateDay } from '@/domain/planChanges'
import type { NewTrainingDay } from '@/domain/programRequests'

import { programsApi } from './api'
import type { DayChanges } from './planApi'
import { PLANS, type PlanMode } from './plans'
import {
  failedOrder,
  usePlanWrite,
  useProgramWrite,
  type OfDay,
  type OfProgram,
} from './programWrites'
import { templatesApi } from './templatesApi'

/** Other days change how many workouts the client's summary expects. */
const listStale = (clientId: string) => [queryKeys.workouts.clientSummary(clientId)]

type NewDay = OfProgram & { data: NewTrainingDay }

const NOT_ADDED = 'Не удалось добавить день'

/** Gives the new day's id. */
export const useAddTrainingDay = () =>
  useProgramWrite({
    write: ({ programId, data }: NewDay) => programsApi.addTrainingDay(programId, data),
    learn: ({ data }, id) => addDay({ ...data, id }),
    listStale,
    failure: NOT_ADDED,
  })

/** The new day is the last one. */
export const useAddTemplateDay = () =>
  usePlanWrite('blueprint', {
    write: ({ programId, data }: NewDay) => templatesApi.addTrainingDay(programId, data),
    failure: NOT_ADDED,
  })

/** Gives the copy's id. */
export const useDuplicateTemplateDay = () =>
  usePlanWrite('blueprint', {
    write: ({ programId, dayId }: OfDay) => templatesApi.duplicateTrainingDay(programId, dayId),
    failure: 'Не удалось продублировать день',
  })

export const useRemoveTrainingDay = (mode: PlanMode) =>
  usePlanWrite(mode, {
    write: ({ programId, dayId }: OfDay) => PLANS[mode].api.removeTrainingDay(programId, dayId),
    foresee: ({ dayId }) => removeDay(dayId),
    listStale,
    failure: 'Не удалось удалить день',
  })

export const useUpdateTrainingDay = (mode: PlanMode, failure: string) =>
  usePlanWrite(mode, {
    write: ({ programId, dayId, data }: OfDay & { data: DayChanges }) =>
      PLANS[mode].api.updateTrainingDay(programId, dayId, data),
    foresee: ({ dayId, data }) => updateDay(dayId, data),
    listStale,
    failure,
  })

export const useReorderTrainingDays = (mode: PlanMode) =>
  usePlanWrite(mode, {
    write: ({ programId, orderedDayIds }: OfProgram & { orderedDayIds: string[] }) =>
      PLANS[mode].api.reorderTrainingDays(programId, orderedDayIds),
    foresee: ({ orderedDayIds }) => reorderDays(orderedDayIds),
    failure: failedOrder('Не удалось изменить порядок тренировочных дней'),
  })

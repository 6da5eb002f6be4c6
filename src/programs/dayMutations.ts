import { queryKeys } from '@/core/queryKeys'
import { addDay, removeDay, reorderDays, updateDay } from '@/domain/planChanges'
import type { AssignedProgram } from '@/domain/program'
import type { NewTrainingDay } from '@/domain/programRequests'

import { programsApi } from './api'
import { failedOrder, useProgramWrite, type OfDay, type OfProgram } from './programWrites'

/** Other days change how many workouts the client's summary expects. */
const listStale = (program?: AssignedProgram) =>
  program?.clientId ? [queryKeys.workouts.clientSummary(program.clientId)] : []

/** Gives the new day's id. */
export const useAddTrainingDay = () =>
  useProgramWrite({
    write: ({ programId, data }: OfProgram & { data: NewTrainingDay }) =>
      programsApi.addTrainingDay(programId, data),
    learn: ({ data }, id) => addDay({ ...data, id }),
    listStale,
    failure: 'Не удалось добавить день',
  })

export const useRemoveTrainingDay = () =>
  useProgramWrite({
    write: ({ programId, dayId }: OfDay) => programsApi.removeTrainingDay(programId, dayId),
    foresee: ({ dayId }) => removeDay(dayId),
    listStale,
    failure: 'Не удалось удалить день',
  })

export const useUpdateTrainingDay = (failure: string) =>
  useProgramWrite({
    write: ({ programId, dayId, data }: OfDay & { data: NewTrainingDay }) =>
      programsApi.updateTrainingDay(programId, dayId, data),
    foresee: ({ dayId, data }) => updateDay(dayId, data),
    listStale,
    failure,
  })

export const useReorderTrainingDays = () =>
  useProgramWrite({
    write: ({ programId, orderedDayIds }: OfProgram & { orderedDayIds: string[] }) =>
      programsApi.reorderTrainingDays(programId, orderedDayIds),
    foresee: ({ orderedDayIds }) => reorderDays(orderedDayIds),
    failure: failedOrder('Не удалось изменить порядок тренировочных дней'),
  })

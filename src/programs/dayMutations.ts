/*
 * Builds the writes to a plan's training days: adding, copying, removing, changing and reordering
 * them. Each write hands usePlanWrite its request and failure text, and where useful a plan change
 * that shows the result, a check that the result is already in place, or the queries that become
 * stale. The two writes that create a day go through useNewPart, which also gets the list of days
 * and a test that recognises the new one. A change of name or schedule is first completed from the
 * stored plan.
 */
import { ExplainedError } from '@/core/errors'
import { isSame } from '@/core/isSame'
import { queryKeys } from '@/core/queryKeys'
import { isInOrder } from '@/domain/order'
import { addDay, removeDay, reorderDays, updateDay } from '@/domain/planChanges'
import type { ProgramPlan, TrainingDay } from '@/domain/program'
import type { NewTrainingDay } from '@/domain/programRequests'
import { isFrequencySchedule, toFrequencySchedule, type DaySchedule } from '@/domain/schedule'

import { useNewPart } from './newParts'
import type { DayChanges } from './planApi'
import type { PlanScope } from './plans'
import {
  failedOrder,
  usePlanWrite,
  type AnyPlan,
  type OfDay,
  type OfProgram,
} from './programWrites'

/** The client's summary contains the number of planned workouts, which depends on the days. */
const listStale = (clientId: string) => [queryKeys.workouts.clientSummary(clientId)]

const listParts = ({ trainingDays }: ProgramPlan): TrainingDay[] => trainingDays

type NewDay = OfProgram & { data: NewTrainingDay }

/** Resolves to the new day's id if the service sends it. The new day is the last one. */
export const useAddTrainingDay = (plans: PlanScope) =>
  usePlanWrite<NewDay, string | void>(plans, {
    write: useNewPart(plans, {
      send: ({ programId, data }): Promise<string | void> =>
        plans.api.addTrainingDay(programId, data),
      listParts,
      isIt: ({ name }, { data }) => name === data.name,
    }),
    // Without an id there is no change to apply, because a day can't be put into the plan without
    // one.
    learn: ({ data }, id) => (id ? addDay({ ...data, id }) : undefined),
    listStale,
    failure: 'Не удалось добавить день',
  })

const nameExercises = ({ exercises }: TrainingDay) =>
  exercises.map(({ exerciseName }) => exerciseName)

/** Resolves to the copy's id. */
export const useDuplicateTrainingDay = (plans: PlanScope) =>
  usePlanWrite(plans, {
    write: useNewPart(plans, {
      send: ({ programId, dayId }: OfDay) => plans.api.duplicateTrainingDay(programId, dayId),
      listParts,
      // The copy has an id of its own, so it is recognised by content: its name begins with the
      // original's and its exercises have the same names. A copy of "Верх" may thus be called
      // "Верх 2". The original must be among the known days, otherwise nothing matches.
      isIt: (copy, { dayId }, known) =>
        known.some(
          (original) =>
            original.id === dayId &&
            copy.name.startsWith(original.name) &&
            isSame(nameExercises(copy), nameExercises(original)),
        ),
    }),
    failure: 'Не удалось продублировать день',
  })

export const useRemoveTrainingDay = (plans: PlanScope) =>
  usePlanWrite(plans, {
    write: ({ programId, dayId }: OfDay) => plans.api.removeTrainingDay(programId, dayId),
    foresee: ({ dayId }) => removeDay(dayId),
    listStale,
    failure: 'Не удалось удалить день',
  })

const toSchedule = (plan: AnyPlan, day: TrainingDay): DaySchedule =>
  isFrequencySchedule(plan)
    ? toFrequencySchedule(day)
    : { dayOfWeek: day.dayOfWeek, timesPerWeek: null }

/** What to send after a change of a day's name or schedule. */
function completeDay(
  { sendsWholeDay }: PlanScope,
  stored: AnyPlan,
  dayId: string,
  changes: DayChanges,
): DayChanges {
  // A missing value and null both mean "not set", so a change of { name } alone isn't a
  // rescheduling.
  const { dayOfWeek = null, timesPerWeek = null } = changes
  const isRescheduled = dayOfWeek !== null || timesPerWeek !== null
  const day = stored.trainingDays.find(({ id }) => id === dayId)
  if (!day) return changes // the service explains that it is gone
  // The changes are spread last, so the new name wins over anything taken from the stored day.
  if (!isRescheduled) return { ...(sendsWholeDay && toSchedule(stored, day)), ...changes }
  // With a plan stored by frequency and a change to dayOfWeek 2, this compares true with false and
  // throws before a request is sent.
  if (isFrequencySchedule(stored) !== (timesPerWeek !== null)) {
    throw new ExplainedError('Режим расписания уже изменился. Выберите ещё раз.')
  }
  // A rescheduling carries the stored name along, unless the changes bring their own.
  return { name: day.name, ...changes }
}

/** Changes a day's name or its schedule. */
export const useUpdateTrainingDay = (plans: PlanScope, failure: string) =>
  usePlanWrite(plans, {
    writeOver: (stored, { programId, dayId, data }: OfDay & { data: DayChanges }) =>
      plans.api.updateTrainingDay(programId, dayId, completeDay(plans, stored, dayId, data)),
    foresee: ({ dayId, data }) => updateDay(dayId, data),
    listStale,
    failure,
  })

export const useReorderTrainingDays = (plans: PlanScope) =>
  usePlanWrite(plans, {
    write: ({ programId, orderedDayIds }: OfProgram & { orderedDayIds: string[] }) =>
      plans.api.reorderTrainingDays(programId, orderedDayIds),
    foresee: ({ orderedDayIds }) => reorderDays(orderedDayIds),
    wasDone: ({ trainingDays }, { orderedDayIds }) => isInOrder(trainingDays, orderedDayIds),
    failure: failedOrder('Не удалось изменить порядок тренировочных дней'),
  })

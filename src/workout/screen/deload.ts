import type { WorkoutDeload } from '@/domain/program'
import type { DeloadReason, WorkoutResult } from '@/domain/workout'

type Session = Pick<WorkoutDeload, 'trainingDayId' | 'recordedDate'>

/** The deload reason of a workout: from its results, else the program; if that lacks deloads, the draft. */
export function resolveDeloadReasonId(
  results: readonly Pick<WorkoutResult, 'isDeload' | 'deloadReasonId'>[],
  deloads: readonly WorkoutDeload[] | undefined,
  { trainingDayId, recordedDate }: Session,
  chosenReasonId: DeloadReason | null,
): DeloadReason | null {
  const recorded = results.find(({ isDeload, deloadReasonId }) => isDeload && deloadReasonId)
  if (recorded) return recorded.deloadReasonId
  if (!deloads) return chosenReasonId
  const deload = deloads.find(
    (deload) => deload.trainingDayId === trainingDayId && deload.recordedDate === recordedDate,
  )
  return deload?.reasonId ?? null
}

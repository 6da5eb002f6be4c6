import type { ExerciseType } from '@/domain/exercise'
import { isSetRecorded } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import type {
  DatedExercise,
  DeloadReason,
  ExerciseSource,
  NewWorkoutResult,
  SubstitutionSelection,
  WorkoutAttachmentKey,
  WorkoutResult,
  WorkoutSet,
} from '@/domain/workout'

interface Content extends DatedExercise {
  exerciseSource: ExerciseSource
  exerciseId: string
  completionMode: 'FromPrescription' | 'Manual'
  sets: WorkoutSet[]
  substitutionReason: string
  note?: string
  isDeload: boolean
  deloadReasonId: DeloadReason | null
  attachmentKeys?: WorkoutAttachmentKey[]
}

export interface AdHocSubstitutionRequest extends Content {
  /** Idempotency key: the service executes a repeated id only once. */
  operationId: string
  clientCapturedAtUtc: string
}

/** Whether the exercise was picked from the library and is none of the trainer's alternatives. */
export const isLibraryPick = (selection: SubstitutionSelection | null | undefined): boolean =>
  Boolean(selection?.adHocExerciseId || selection?.adHocSystemExerciseId)

export const performedTypeOf = (
  entry: ProgramDayEntry,
  selection: SubstitutionSelection | null,
): ExerciseType => selection?.performedExercise.exerciseTypeId ?? entry.exerciseTypeId

/** Empty sets mean "done as planned". Requests are compared as JSON: keep the order of the fields. */
export function toContent(result: NewWorkoutResult, pick: SubstitutionSelection): Content {
  const { programId, trainingDayId, exerciseEntryId, recordedDate } = result
  const { sets = [], note, videos = [], deloadReasonId } = result
  const hasResult = sets.some(isSetRecorded)
  return {
    programId,
    trainingDayId,
    exerciseEntryId,
    exerciseSource: pick.adHocExerciseId ? 'Trainer' : 'System',
    exerciseId: pick.adHocExerciseId ?? pick.adHocSystemExerciseId ?? '',
    completionMode: hasResult ? 'Manual' : 'FromPrescription',
    sets: hasResult ? sets : [],
    substitutionReason: pick.substitutionReason,
    note: note || undefined,
    isDeload: deloadReasonId !== null,
    deloadReasonId,
    attachmentKeys: videos.length > 0 ? videos : undefined,
    recordedDate,
  }
}

export const isOfSameExercise = (
  result: WorkoutResult,
  request: AdHocSubstitutionRequest,
): boolean =>
  result.exerciseEntryId === request.exerciseEntryId && result.recordedDate === request.recordedDate

/** Whether the stored result is the one that the operation asked for. */
export const adHocOperationMatches = (
  result: WorkoutResult,
  request: AdHocSubstitutionRequest,
): boolean =>
  isOfSameExercise(result, request) &&
  result.substitutionOrigin === 'ClientAdHoc' &&
  result.performedExerciseSource === request.exerciseSource &&
  result.performedExercise?.exerciseId === request.exerciseId

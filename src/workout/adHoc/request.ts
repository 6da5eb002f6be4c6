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
  /** The service does the same one only once. */
  operationId: string
  clientCapturedAtUtc: string
}

/** An exercise of the library, which no trainer has approved. */
export const isLibraryPick = (selection: SubstitutionSelection | null | undefined): boolean =>
  Boolean(selection?.adHocExerciseId || selection?.adHocSystemExerciseId)

/** For an exercise of another type, nothing that was planned says how it is done. */
export const performedTypeOf = (
  entry: ProgramDayEntry,
  selection: SubstitutionSelection | null,
): ExerciseType => selection?.performedExercise.exerciseTypeId ?? entry.exerciseTypeId

/** Without a result in its sets it was done as planned. Equal content gives equal JSON. */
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

/** What was asked for is what the service has. */
export const adHocOperationMatches = (
  result: WorkoutResult,
  request: AdHocSubstitutionRequest,
): boolean =>
  isOfSameExercise(result, request) &&
  result.substitutionOrigin === 'ClientAdHoc' &&
  result.performedExerciseSource === request.exerciseSource &&
  result.performedExercise?.exerciseId === request.exerciseId

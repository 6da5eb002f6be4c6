import { dropOps, getOp } from '@/core/outbox'
import { pathTo, type Path } from '@/core/path'
import type { DatedExercise, NewWorkoutResult, WorkoutResultChange } from '@/domain/workout'
import { useWriteOwner } from '@/identity/writeOwner'

import { isLibraryPick } from './adHoc/request'
import { changeQueued, dropQueuedVideo } from './results/changeQueued'
import { enqueueResult } from './results/enqueue'
import { readMark, SKIPPED, type WriteBody } from './results/queuedWrite'
import { isHeldUp, isUnsent, versionOf, type ShownResult } from './results/shownResult'
import { toSubstitutionFields } from './results/substitutionFields'
import { useRecordingAtOnce } from './results/useRecordingAtOnce'
import type { WorkoutScope } from './scope'

/** Leaves out empty fields. */
function toBody({
  sets,
  note,
  videos = [],
  substitution,
  deloadReasonId,
  ...exercise
}: NewWorkoutResult): WriteBody {
  return {
    ...exercise,
    isDeload: deloadReasonId !== null,
    deloadReasonId,
    ...(sets && { status: 1, sets }),
    ...(note && { note }),
    ...(videos.length > 0 && { attachmentKeys: videos }),
    ...substitution,
  }
}

type TrainingDay = Pick<DatedExercise, 'programId' | 'trainingDayId'>

/**
 * Records exercises through the offline queue: each call resolves once this device has stored the write
 * and fails only when it can't. Only picks from the exercise library need the service.
 */
export function useRecording(scope: WorkoutScope) {
  const { paths } = scope
  const findOwner = useWriteOwner()
  const recordAtOnce = useRecordingAtOnce(scope)

  async function send(path: Path, result: NewWorkoutResult): Promise<void> {
    const body = toBody(result)
    if (isLibraryPick(result.substitution)) await recordAtOnce(path, body)
    else await enqueueResult(findOwner(), { path, body })
  }

  /** Corrects a result that the service has already. */
  function correctStored(day: TrainingDay, result: ShownResult, change: WorkoutResultChange) {
    const { id, queued, exerciseEntryId, recordedDate, deloadReasonId, isDeload } = result
    const { sets = result.sets, note, newVideos: attachmentKeys, substitution } = change
    const content = {
      ...(change.isSkipped && { status: SKIPPED }),
      sets,
      note,
      attachmentKeys,
      ...toSubstitutionFields(substitution),
    }
    const body = { ...day, exerciseEntryId, recordedDate, ...content }
    // The same id marks this as a correction of the write that the service has just received.
    const opId = change.version ? undefined : queued?.opId
    if (!isUnsent(result)) {
      const path = pathTo`${paths.results}/${id}`
      const clientCapturedAtUtc = change.version ?? versionOf(result)
      const corrected = { resultId: id, ...body, clientCapturedAtUtc }
      return enqueueResult(findOwner(), { method: 'PUT', path, body: corrected, opId })
    }
    // The result's id on the service isn't known here; recording the exercise again updates that result.
    const { performedExercise, substitutionReason } = result
    const replacement = performedExercise && { performedExercise, substitutionReason }
    return enqueueResult(findOwner(), {
      path: paths.record,
      body: { status: 1, isDeload, deloadReasonId, ...replacement, ...body },
      opId,
    })
  }

  return {
    record: (result: NewWorkoutResult) => send(paths.record, result),
    skip: (result: Omit<NewWorkoutResult, 'sets' | 'videos' | 'substitution'>) =>
      send(pathTo`${paths.results}/skip`, result),

    /** Removes a refused write, unless it was changed since: then it is sent again. */
    async giveUp({ queued }: ShownResult): Promise<void> {
      const op = queued && (await getOp(queued.opId))
      if (op && isHeldUp({ queued: readMark(op) })) await dropOps([op])
    },

    /** Removes a video from a refused write. */
    dropQueuedVideo: (opId: string, storageKey: string): Promise<void> =>
      dropQueuedVideo(findOwner(), opId, storageKey),

    /** Corrects a result while it waits in the queue; once it was sent, the stored result. */
    async correct(
      day: TrainingDay,
      result: ShownResult,
      change: WorkoutResultChange,
    ): Promise<void> {
      const { queued } = result
      const isWaiting =
        queued !== undefined &&
        queued.state !== 'delivered' &&
        (await changeQueued(findOwner(), queued.opId, change, paths.record))
      if (!isWaiting) await correctStored(day, result, change)
    },
  }
}

import { dropOps, getOp } from '@/core/outbox'
import { pathTo, type Path } from '@/core/path'
import type { DatedExercise, NewWorkoutResult, WorkoutResultChange } from '@/domain/workout'
import { useWriteOwner } from '@/identity/writeOwner'

import { isLibraryPick } from './adHoc/request'
import { changeQueued, dropQueuedVideo } from './results/changeQueued'
import { enqueueResult } from './results/enqueue'
import { readMark, type WriteBody } from './results/queuedWrite'
import { isHeldUp, isUnsent, type ShownResult } from './results/shownResult'
import { toSubstitutionFields } from './results/substitutionFields'
import { useRecordingAtOnce } from './results/useRecordingAtOnce'
import type { WorkoutScope } from './scope'

/** Fields without content are left out. */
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
 * Records exercises, with or without a connection: each of these is done as soon as this device has
 * it, and fails only when that can't be. Only exercises of the library need the service.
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

  /** For a result that the service has. */
  function correctStored(day: TrainingDay, result: ShownResult, change: WorkoutResultChange) {
    const { id, queued, exerciseEntryId, recordedDate, deloadReasonId, isDeload } = result
    const { sets, note, newVideos: attachmentKeys, substitution } = change
    const content = { sets, note, attachmentKeys, ...toSubstitutionFields(substitution) }
    const body = { ...day, exerciseEntryId, recordedDate, ...content }
    // The service knows by the id that this corrects what it has just got from here.
    const opId = queued?.opId
    if (!isUnsent(result)) {
      const seen = queued ? undefined : (result.modifiedOnUtc ?? result.createdOnUtc)
      const path = pathTo`${paths.results}/${id}`
      const change = { ...body, clientCapturedAtUtc: seen }
      return enqueueResult(findOwner(), { method: 'PUT', path, body: change, opId })
    }
    // It has an id that is not known here: another record of the same exercise finds it.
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

    /** What was refused goes; what was changed in the meantime has another chance. */
    async giveUp({ queued }: ShownResult): Promise<void> {
      const op = queued && (await getOp(queued.opId))
      if (op && isHeldUp({ queued: readMark(op) })) await dropOps([op])
    },

    /** So that the result goes without it, whenever that is. */
    dropQueuedVideo: (opId: string, storageKey: string): Promise<void> =>
      dropQueuedVideo(findOwner(), opId, storageKey),

    /** Changes what still waits here, else what the service has. */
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

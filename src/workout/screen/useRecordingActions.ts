import { showApiErrorToast } from '@/core/errorToast'
import { isSetRecorded } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import type {
  NewWorkoutResult,
  SubstitutionSelection,
  WorkoutResultChange,
  WorkoutSet,
} from '@/domain/workout'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

import { tell, type Report } from '../adHoc/findings'
import { typeOf } from '../adHoc/request'
import { toEffectiveEntry } from '../card/effectiveEntry'
import type { ShownResult } from '../dayResults'
import type { EnteredExercise } from '../drafts/content'
import { useRecording } from '../recording'
import { useRemoveVideo } from '../storedChanges'
import { normalizeSetsForFeedbackMode } from './feedbackMode'
import { moveWorkoutBlockToEnd } from './orderWorkoutBlocks'
import { buildSetsFromPrescription } from './plannedSets'
import type { ExerciseState, Workout } from './useWorkout'
import type { WorkoutProps } from './workoutProps'

/** What an athlete does with one exercise after the other. */
export function useRecordingActions(workout: WorkoutProps, state: Workout) {
  const { draft, results, settling, saidToBeDone, letGo, adHoc } = state
  const { deloadReasonId, hasRecordedHere } = state
  const recording = useRecording(workout.scope)
  const { confirm } = useConfirmDialog()
  const removeVideo = useRemoveVideo(workout.scope)

  const toTrainingDay = () => ({
    programId: workout.program.id,
    trainingDayId: workout.day.id,
  })
  const describe = (entry: ProgramDayEntry, note: string) => ({
    ...toTrainingDay(),
    exerciseEntryId: entry.id,
    recordedDate: workout.date,
    note,
    deloadReasonId: deloadReasonId.value,
  })
  const rate = ({ exerciseTypeId }: ProgramDayEntry, sets: readonly WorkoutSet[]) =>
    normalizeSetsForFeedbackMode(sets, workout.program.clientFeedbackModeId, exerciseTypeId)

  /** Stores a result; what was entered is let go only then. */
  async function settle(
    entryId: string,
    outcome: ExerciseState,
    write: () => Promise<void>,
  ): Promise<void> {
    hasRecordedHere.value = true
    settling.set(entryId, outcome)
    try {
      await write()
      await letGo(entryId)
    } finally {
      settling.delete(entryId)
    }
  }

  /** Without a single value of its own, each set was done as planned: then it has no sets. */
  function toResult(
    entry: ProgramDayEntry,
    { sets, note, videos, substitution }: Readonly<EnteredExercise>,
  ): NewWorkoutResult {
    const done = toEffectiveEntry(entry, substitution?.performedExercise)
    const result = { ...describe(entry, note), substitution }
    const recorded = sets.filter(isSetRecorded)
    const isAsPlanned = recorded.length === 0 && sets.length === done.prescription.sets
    if (isAsPlanned && videos.length === 0) return result
    const ownSets = recorded.length > 0 ? recorded : buildSetsFromPrescription(done, sets)
    return { ...result, sets: rate(done, ownSets), videos }
  }

  /** What can wait for the connection. */
  function record(entry: ProgramDayEntry, entered: Readonly<EnteredExercise>): Promise<void> {
    saidToBeDone.add(entry.id)
    return settle(entry.id, 'done', () => {
      const result = toResult(entry, entered)
      return result.sets ? recording.record(result) : recording.completeAsPlanned(result)
    })
  }

  /** What the service has to allow. */
  async function recordPick(
    entry: ProgramDayEntry,
    entered: Readonly<EnteredExercise>,
    pick: SubstitutionSelection,
  ): Promise<Report> {
    const isOtherType = typeOf(entry, pick) !== entry.exerciseTypeId
    if (isOtherType && !entered.sets.some(isSetRecorded)) {
      const text = 'Заполните хотя бы один результат нового типа'
      return { outcome: 'failed', kind: 'error', text }
    }
    hasRecordedHere.value = true
    return adHoc.record(entry, toResult(entry, entered), pick)
  }

  /** Says how it went; answers whether it was done. */
  async function attempt(work: Promise<void>, success: string, failure: string): Promise<boolean> {
    try {
      await work
      toast.success(success)
      return true
    } catch (error) {
      showApiErrorToast(error, failure)
      return false
    }
  }

  return {
    record,
    recordPick,

    async complete(entry: ProgramDayEntry, card: Omit<EnteredExercise, 'videos'>): Promise<void> {
      const entered = { ...card, videos: draft.entered(entry.id).videos }
      const { substitution } = entered
      if (adHoc.isOwnPick(substitution)) tell(await recordPick(entry, entered, substitution))
      else await attempt(record(entry, entered), 'Выполнено', 'Ошибка записи')
    },

    skip: (entry: ProgramDayEntry, note: string) =>
      attempt(
        settle(entry.id, 'skipped', () => recording.skip(describe(entry, note))),
        'Упражнение пропущено',
        'Ошибка записи',
      ),

    async correct(entry: ProgramDayEntry, result: ShownResult, change: WorkoutResultChange) {
      const { substitution = result } = change
      const done = toEffectiveEntry(entry, substitution?.performedExercise)
      const sets = rate(done, change.sets.filter(isSetRecorded))
      const isStored = await attempt(
        recording.correct(toTrainingDay(), result, { ...change, sets }),
        'Результат обновлён',
        'Ошибка обновления',
      )
      if (isStored) draft.enter(entry.id, { correction: undefined })
      return isStored
    },

    defer(entry: ProgramDayEntry): void {
      const { movedEntryIds, entryOrder } = moveWorkoutBlockToEnd(state.blocks.value, entry.id)
      const open = movedEntryIds.filter((id) => !results.value.has(id))
      draft.decide({
        exerciseOrder: entryOrder,
        deferredEntryIds: [...new Set([...draft.plan.value.deferredEntryIds, ...open])],
      })
      const moved = movedEntryIds.length > 1 ? 'Суперсет перенесён' : 'Упражнение перенесено'
      toast.info(`${moved} в конец`)
    },

    async dropVideo(resultId: string, attachmentId: string): Promise<void> {
      const isSure = await confirm({
        title: 'Удалить видео?',
        description: 'Видео будет удалено из результата.',
        confirmText: 'Удалить',
        variant: 'destructive',
      })
      if (!isSure) return
      removeVideo.mutate(
        { ...toTrainingDay(), resultId, attachmentId },
        { onSuccess: () => toast.success('Видео удалено') },
      )
    },
  }
}

export type RecordingActions = ReturnType<typeof useRecordingActions>

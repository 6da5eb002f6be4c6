import { useQueryClient } from '@tanstack/vue-query'

import type { Athlete } from '@/clients/athletes'
import { showApiErrorToast } from '@/core/errorToast'
import { queryKeys } from '@/core/queryKeys'
import { isSetRecorded } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import type {
  DatedExercise,
  SubstitutionSelection,
  WorkoutResultChange,
  WorkoutSet,
} from '@/domain/workout'
import { announce } from '@/ui/announce'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'
import { useIsHere } from '@/ui/useIsHere'
import { useUnsavedInput } from '@/ui/useUnsavedInput'

import { tell, type Report } from '../adHoc/findings'
import { isLibraryPick, performedTypeOf } from '../adHoc/request'
import { toEffectiveEntry } from '../card/effectiveEntry'
import type { ShownResult } from '../dayResults'
import type { EnteredExercise } from '../drafts/content'
import { normalizeSetsForFeedbackMode } from '../feedbackMode'
import { useRecording } from '../recording'
import { letVideosFollow } from '../sendLateVideos'
import { useRemoveVideo } from '../storedChanges'
import { moveWorkoutBlockToEnd } from './orderWorkoutBlocks'
import { listDoneSets } from './plannedSets'
import type { ExerciseState, Workout } from './useWorkout'
import type { WorkoutProps } from './workoutProps'

/** The actions of the exercise cards: record, skip, correct, delete, discard. */
export function useRecordingActions(workout: WorkoutProps, state: Workout) {
  const { draft, results, settling, sending, saidToBeDone, letGo, adHoc } = state
  const { deloadReasonId, hasRecordedHere } = state
  const recording = useRecording(workout.scope)
  const queryClient = useQueryClient()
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
  /** Waits for the workout's confirmed date, since nothing may be sent under an assumed one. */
  async function withDate<Result extends DatedExercise>(result: Result): Promise<Result> {
    return { ...result, recordedDate: await (workout.learnDate?.() ?? workout.date) }
  }
  const rate = ({ exerciseTypeId }: ProgramDayEntry, sets: readonly WorkoutSet[]) =>
    normalizeSetsForFeedbackMode(sets, workout.program.clientFeedbackModeId, exerciseTypeId)

  /** Stores a result and removes the draft only after that. Direct requests show a progress state. */
  async function settle(
    entryId: string,
    outcome: ExerciseState,
    write: () => Promise<void>,
    isUpToService = false,
  ): Promise<void> {
    hasRecordedHere.value = true
    if (isUpToService) sending.add(entryId)
    else settling.set(entryId, outcome)
    try {
      await write()
      draft.decide({ hasBegun: true })
      await letGo(entryId)
    } finally {
      settling.delete(entryId)
      sending.delete(entryId)
    }
  }

  function toResult(
    entry: ProgramDayEntry,
    { sets, note, videos, substitution }: Readonly<EnteredExercise>,
  ) {
    const done = toEffectiveEntry(entry, substitution?.performedExercise)
    const doneSets = rate(done, listDoneSets(done, sets))
    return { ...describe(entry, note), sets: doneSets, videos, substitution }
  }

  /** Records an exercise through the offline queue; a trainer's pick from the library is sent directly. */
  async function record(entry: ProgramDayEntry, entered: Readonly<EnteredExercise>): Promise<void> {
    saidToBeDone.add(entry.id)
    if (workout.learnDate) draft.enter(entry.id, { ...entered, exercise: entry })
    await settle(
      entry.id,
      'done',
      async () => recording.record(await withDate(toResult(entry, entered))),
      isLibraryPick(entered.substitution),
    )
    saidToBeDone.delete(entry.id)
  }

  /** Records a client's pick from the library, which needs the service's permission. */
  async function recordPick(
    entry: ProgramDayEntry,
    entered: Readonly<EnteredExercise>,
    pick: SubstitutionSelection,
  ): Promise<Report> {
    const refuse = (text: string): Report => ({ outcome: 'failed', kind: 'error', text })
    const isOtherType = performedTypeOf(entry, pick) !== entry.exerciseTypeId
    if (isOtherType && !entered.sets.some(isSetRecorded)) {
      return refuse('Заполните хотя бы один результат нового типа')
    }
    const result = toResult(entry, entered)
    if (entered.videos.length > 0 && !result.sets.some(isSetRecorded)) {
      return refuse('Заполните хотя бы один результат перед сохранением видео')
    }
    hasRecordedHere.value = true
    sending.add(entry.id)
    try {
      const report = await adHoc.record(entry, await withDate(result), pick)
      if (report.outcome === 'applied') draft.decide({ hasBegun: true })
      return report
    } finally {
      sending.delete(entry.id)
    }
  }

  // Ask before leaving while a trainer's library pick is being sent; a client's is stored on the device.
  const isByLeave = workout.scope.freeSubstitution === 'by-leave'
  useUnsavedInput({
    isChanged: () => !isByLeave && sending.size > 0,
    giveUp: () => undefined,
    question: {
      title: 'Уйти, не дождавшись ответа?',
      description: 'Замена ещё сохраняется. Записано ли упражнение, станет видно позже.',
      confirmText: 'Уйти',
      cancelText: 'Остаться',
    },
  })

  const isHere = useIsHere()
  /** Names client and exercise in messages that appear after the workout was left; undefined before. */
  function findSubject({
    exerciseName,
  }: Pick<ProgramDayEntry, 'exerciseName'>): string | undefined {
    if (isHere()) return undefined
    const key = queryKeys.athletes.detail(workout.program.clientId ?? '')
    const athlete = queryClient.getQueryData<Athlete | null>(key)
    return [athlete?.fullName, exerciseName].filter(Boolean).join(', ')
  }

  /** Runs an action and shows its message; resolves to true on success. */
  async function attempt(
    entry: ProgramDayEntry,
    work: Promise<void>,
    success: string,
    failure: string,
  ): Promise<boolean> {
    try {
      await work
      const subject = findSubject(entry)
      toast.success(subject ? `${subject}: ${success}` : success)
      return true
    } catch (error) {
      showApiErrorToast(error, failure, findSubject(entry))
      return false
    }
  }

  return {
    record,
    recordPick,

    async complete(entry: ProgramDayEntry, card: Omit<EnteredExercise, 'videos'>): Promise<void> {
      const entered = { ...card, videos: draft.entered(entry.id).videos }
      const { substitution } = entered
      const done = toEffectiveEntry(entry, substitution?.performedExercise)
      if (adHoc.isOwnPick(substitution)) tell(await recordPick(entry, entered, substitution))
      else await attempt(done, record(entry, entered), 'Выполнено', 'Ошибка записи')
    },

    skip: (entry: ProgramDayEntry, note: string) =>
      attempt(
        entry,
        settle(entry.id, 'skipped', async () =>
          recording.skip(await withDate(describe(entry, note))),
        ),
        'Упражнение пропущено',
        'Ошибка записи',
      ),

    /** Discards what was entered for an exercise that the trainer removed; its card then disappears. */
    async drop({ id, exerciseName }: ProgramDayEntry): Promise<void> {
      const isSure = await confirm({
        title: 'Убрать упражнение?',
        description: `Всё, что введено для «${exerciseName}», будет удалено.`,
        confirmText: 'Убрать',
        variant: 'destructive',
      })
      if (isSure) draft.remove(id)
    },

    async correct(entry: ProgramDayEntry, result: ShownResult, change: WorkoutResultChange) {
      const { substitution = result } = change
      const done = toEffectiveEntry(entry, substitution?.performedExercise)
      const listSets = (shown: readonly WorkoutSet[]) =>
        result.sets.length > 0 ? shown.filter(isSetRecorded) : listDoneSets(done, shown)
      const sets = change.sets && rate(done, listSets(change.sets))
      const staysSkipped = result.status === 'Skipped' && !sets
      const isStored = await attempt(
        entry,
        recording.correct(toTrainingDay(), result, { ...change, sets }),
        staysSkipped ? 'Сохранено, упражнение остаётся пропущенным' : 'Результат обновлён',
        'Ошибка обновления',
      )
      if (!isStored) return false
      draft.enter(entry.id, { correction: undefined })
      letVideosFollow(queryClient, draft.placeOf(entry.id))
      return true
    },

    async giveUp(entry: ProgramDayEntry, result: ShownResult): Promise<void> {
      const isSure = await confirm({
        title: 'Удалить неотправленное?',
        description: `Всё, что записано для «${entry.exerciseName}» и не отправлено, будет удалено.`,
        confirmText: 'Удалить',
        variant: 'destructive',
      })
      if (isSure) await attempt(entry, recording.giveUp(result), 'Удалено', 'Не удалось удалить')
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

    /** `id` is the attachment's id, or the storage key of a video that isn't attached yet. */
    async dropVideo(result: ShownResult, id: string): Promise<void> {
      const isSure = await confirm({
        title: 'Удалить видео?',
        description: 'Видео будет удалено из результата.',
        confirmText: 'Удалить',
        variant: 'destructive',
      })
      if (!isSure) return
      const { queued, attachments } = result
      const stored = attachments.find((attachment) => attachment.id === id)
      // A waiting write would attach the video again.
      const waiting = queued?.videos.find(
        ({ storageKey }) => storageKey === id || stored?.url.includes(storageKey),
      )
      const tellSuccess = () => toast.success('Видео удалено')
      try {
        if (queued && waiting) await recording.dropQueuedVideo(queued.opId, waiting.storageKey)
      } catch (error) {
        return showApiErrorToast(error, 'Не удалось удалить видео')
      }
      if (!stored) return tellSuccess()
      const removed = { ...toTrainingDay(), resultId: result.id, attachmentId: id }
      if (await announce(removeVideo.mutateAsync(removed))) tellSuccess()
    },
  }
}

export type RecordingActions = ReturnType<typeof useRecordingActions>

/*
 * Turns what is entered on an exercise card into writes for the recording module, and reports the
 * outcome as a toast. Most direct writes run through `settle`, which marks the exercise as busy,
 * stores the result and only then lets the draft go; `attempt` wraps such work with its messages.
 * A client's own library pick takes a separate path through `recordPick` and comes back as a
 * report. The maps, sets and draft belong to `useWorkout`, which derives each card's state from
 * them, so every mark set here must be taken back in the right order.
 */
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
import { dropWaitingVideos, hasWaitingVideo, letVideosFollow } from '../sendLateVideos'
import { useRemoveVideo } from '../storedChanges'
import { listCorrectedSets } from './correctedSets'
import { moveWorkoutBlockToEnd } from './orderWorkoutBlocks'
import { listDoneSets } from './plannedSets'
import { useQuestions } from './useQuestions'
import type { ExerciseState, Workout } from './useWorkout'
import type { WorkoutProps } from './workoutProps'

/**
 * `now` is for an exercise that becomes skipped through the action, `still` for a change, such as
 * a new note, to a result that was skipped before.
 */
const SKIPPED_TEXTS = {
  now: 'Упражнение пропущено',
  still: 'Сохранено, упражнение остаётся пропущенным',
}

/** The actions of the exercise cards: record, skip, correct, delete, discard. */
export function useRecordingActions(workout: WorkoutProps, state: Workout) {
  const { draft, results, settling, sending, saidToBeDone, letGo, adHoc } = state
  const { stateOf, deloadReasonId, hasRecordedHere } = state
  const recording = useRecording(workout.scope)
  const queryClient = useQueryClient()
  const questions = useQuestions()
  const removeVideo = useRemoveVideo(workout.scope)

  // A function, as `describe` is, so that program, day, date and deload reason are read when an
  // action runs and not when the page is set up.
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
    // The spread comes first because `describe` has already put `workout.date` into the result;
    // the confirmed date must replace it.
    return { ...result, recordedDate: await (workout.learnDate?.() ?? workout.date) }
  }
  // Takes the entry that was really performed, since the exercise type takes part in how the sets
  // are normalized.
  const rate = ({ exerciseTypeId }: ProgramDayEntry, sets: readonly WorkoutSet[]) =>
    normalizeSetsForFeedbackMode(sets, workout.program.clientFeedbackModeId, exerciseTypeId)

  /** Stores a result and removes the draft only after that. Direct requests show a progress state. */
  async function settle(
    entryId: string,
    outcome: ExerciseState,
    write: () => Promise<void>,
    isUpToService = false,
  ): Promise<void> {
    // Set before the write: once the last exercise is recorded, `useWorkout` clears the whole
    // draft unless this flag says that something was recorded here.
    hasRecordedHere.value = true
    // An entry in `settling` makes `stateOf` return the outcome at once, while `sending` leaves
    // the state open and only shows that a request is running.
    if (isUpToService) sending.add(entryId)
    else settling.set(entryId, outcome)
    try {
      await write()
      draft.decide({ hasBegun: true })
      // Reached only if the write succeeded; after a failure the draft keeps the entered values
      // and the card can be submitted again.
      await letGo(entryId)
    } finally {
      // Both are deleted whichever was set. This comes after `letGo`, which waits for the stored
      // result to be listed, so the card doesn't fall back to open in between.
      settling.delete(entryId)
      sending.delete(entryId)
    }
  }

  function toResult(
    entry: ProgramDayEntry,
    { sets, note, videos, substitution }: Readonly<EnteredExercise>,
  ) {
    // The sets are listed and rated for the performed exercise, but the result is described with
    // the planned entry, so it keeps the id of its place in the program.
    const done = toEffectiveEntry(entry, substitution?.performedExercise)
    const doneSets = rate(done, listDoneSets(done, sets))
    return { ...describe(entry, note), sets: doneSets, videos, substitution }
  }

  /** Records an exercise through the offline queue; a trainer's pick from the library is sent directly. */
  async function record(entry: ProgramDayEntry, entered: Readonly<EnteredExercise>): Promise<void> {
    saidToBeDone.add(entry.id)
    // While the date is still being learned, the complete input is put in the draft together with
    // its exercise, so that it is kept during a wait of unknown length.
    if (workout.learnDate) draft.enter(entry.id, { ...entered, exercise: entry })
    await settle(
      entry.id,
      'done',
      async () => recording.record(await withDate(toResult(entry, entered))),
      isLibraryPick(entered.substitution),
    )
    // Skipped when `settle` throws: the exercise stays marked as done by the athlete, and
    // `hasWork` goes on counting it as unrecorded work.
    saidToBeDone.delete(entry.id)
  }

  /** Records a client's pick from the library, which needs the service's permission. */
  async function recordPick(
    entry: ProgramDayEntry,
    entered: Readonly<EnteredExercise>,
    pick: SubstitutionSelection,
  ): Promise<Report> {
    const refuse = (text: string): Report => ({ outcome: 'failed', kind: 'error', text })
    // Both checks come before any shared state is touched, so a refusal leaves nothing to undo.
    // The first looks at the entered sets, the second at the sets that would be sent, after
    // listing and normalizing.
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
      // Any other outcome leaves the plan as it was; the caller gets the report in either case and
      // shows it.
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
    // Called after the awaited work, so it tells where the user is when the message appears, not
    // where the action was started.
    if (isHere()) return undefined
    const key = queryKeys.athletes.detail(workout.program.clientId ?? '')
    // Only the cache is read, with no request. If the athlete isn't cached, `filter` drops the gap
    // and the message names the exercise alone.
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
    // `work` is already running when it is passed in; awaiting it inside the `try` is what turns
    // its rejection into a toast and `false`.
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

  // Counts attached, queued and newly added videos first; the files on the device are looked up
  // only if there are none of these.
  const isFilmed = async (
    { id }: ProgramDayEntry,
    { attachments, queued }: ShownResult,
    { newVideos = [] }: WorkoutResultChange,
  ): Promise<boolean> =>
    [...attachments, ...(queued?.videos ?? []), ...newVideos].length > 0 ||
    hasWaitingVideo(draft.placeOf(id))

  return {
    record,
    recordPick,

    async complete(entry: ProgramDayEntry, card: Omit<EnteredExercise, 'videos'>): Promise<void> {
      // The card passes no videos, so they are taken from the draft.
      const entered = { ...card, videos: draft.entered(entry.id).videos }
      const { substitution } = entered
      const done = toEffectiveEntry(entry, substitution?.performedExercise)
      if (adHoc.isOwnPick(substitution)) tell(await recordPick(entry, entered, substitution))
      else await attempt(done, record(entry, entered), 'Выполнено', 'Ошибка записи')
    },

    async skip(entry: ProgramDayEntry, note: string): Promise<void> {
      const isSure = await questions.maySkip(entry, draft.entered(entry.id))
      // The answer may take a while, and the exercise may have been recorded meanwhile; a second
      // result must not be written over it.
      if (!isSure || stateOf(entry.id) !== 'open') return
      const skip = async () => {
        await recording.skip(await withDate(describe(entry, note)))
        // Runs after the skip is stored, so a failed skip keeps the videos, and before `letGo`,
        // which would otherwise mark them to join the skipped result.
        await dropWaitingVideos(draft.placeOf(entry.id))
      }
      await attempt(entry, settle(entry.id, 'skipped', skip), SKIPPED_TEXTS.now, 'Ошибка записи')
    },

    /** Discards what was entered for an exercise that the trainer removed; its card then disappears. */
    async drop(entry: ProgramDayEntry): Promise<void> {
      if (!(await questions.mayDrop(entry))) return
      await dropWaitingVideos(draft.placeOf(entry.id))
      draft.remove(entry.id)
    },

    async correct(entry: ProgramDayEntry, result: ShownResult, change: WorkoutResultChange) {
      const former = toEffectiveEntry(entry, result.performedExercise)
      // A missing substitution keeps the exercise the result was performed with. The default
      // doesn't apply to `null`, which passes on no performed exercise at all.
      const { substitution = result } = change
      const done = toEffectiveEntry(entry, substitution?.performedExercise)
      // Sets recorded for another exercise type are not carried over into the corrected list.
      const recorded = former.exerciseTypeId === done.exerciseTypeId ? result.sets : []
      // Three cases follow: `undefined` means that the sets weren't touched, `null` that no list
      // came out of the correction, and an array holds the new sets.
      const listed = change.sets && listCorrectedSets(done, recorded, change.sets)
      const sets = listed ? rate(done, listed) : undefined
      const staysSkipped = result.status === 'Skipped' && !change.sets
      // A change of the note on a skipped result has no `sets`, so it stays skipped. If `listed`
      // is `null`, a result with a video still counts as done and is sent with `[]`; without one
      // it becomes skipped.
      const isSkipped =
        staysSkipped || (listed === null && !(await isFilmed(entry, result, change)))
      const isStored = await attempt(
        entry,
        recording.correct(toTrainingDay(), result, {
          ...change,
          sets: listed === null ? [] : sets,
          isSkipped,
        }),
        isSkipped ? SKIPPED_TEXTS[staysSkipped ? 'still' : 'now'] : 'Результат обновлён',
        'Ошибка обновления',
      )
      if (!isStored) return false
      // Only a stored correction is removed from the draft, so after a failure it is still there.
      // Videos added with it are then released to follow the result.
      draft.enter(entry.id, { correction: undefined })
      letVideosFollow(queryClient, draft.placeOf(entry.id))
      return true
    },

    async giveUp(entry: ProgramDayEntry, result: ShownResult): Promise<void> {
      if (!(await questions.mayGiveUp(entry))) return
      // The draft needs no step here: when the result leaves the list, the watcher in `useWorkout`
      // has the card made anew.
      await attempt(entry, recording.giveUp(result), 'Удалено', 'Не удалось удалить')
    },

    defer(entry: ProgramDayEntry): void {
      const { movedEntryIds, entryOrder } = moveWorkoutBlockToEnd(state.blocks.value, entry.id)
      // A superset moves as a whole, but only its unrecorded exercises are deferred: with A
      // recorded and B open, both ids move and only B is added. The `Set` keeps an exercise that
      // is deferred twice from being listed twice.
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
      if (!(await questions.mayDropVideo())) return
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
        // Stops before the attachment is removed, because the write left in the queue would bring
        // it back.
        return showApiErrorToast(error, 'Не удалось удалить видео')
      }
      // Without an attachment, dropping it from the queue was the whole job.
      if (!stored) return tellSuccess()
      const removed = { ...toTrainingDay(), resultId: result.id, attachmentId: id }
      if (await announce(removeVideo.mutateAsync(removed))) tellSuccess()
    },
  }
}

export type RecordingActions = ReturnType<typeof useRecordingActions>

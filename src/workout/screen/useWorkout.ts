import { useQueryClient } from '@tanstack/vue-query'
import { until } from '@vueuse/core'
import { computed, onScopeDispose, ref, shallowReactive, watch } from 'vue'

import type { ProgramDayEntry } from '@/domain/program'
import type { WorkoutSet } from '@/domain/workout'
import { groupConsecutiveBy } from '@/ui/groupConsecutiveBy'

import { useClientAdHoc } from '../adHoc/useClientAdHoc'
import { toEffectiveEntry } from '../card/effectiveEntry'
import type { EffortScale } from '../card/hiddenScales'
import { isDayRecorded } from '../dayRecorded'
import { useDayResults, type ShownResult } from '../dayResults'
import { hasVideos, isEmpty } from '../drafts/content'
import { isTyped } from '../drafts/enteredSet'
import { UNDATED } from '../drafts/storage'
import { useWorkoutDraft } from '../drafts/useWorkoutDraft'
import { letVideosFollow } from '../sendLateVideos'
import { resolveDeloadReasonId } from './deload'
import { followMainExercise } from './followMainExercise'
import { orderWorkoutBlocks } from './orderWorkoutBlocks'
import { buildSetsFromPrescription } from './plannedSets'
import { useDayExercises } from './useDayExercises'
import { useLastTimes } from './useLastTimes'
import type { WorkoutProps } from './workoutProps'

export type ExerciseState = 'open' | 'done' | 'skipped'

/** Milliseconds to wait for a stored result to appear in the list. */
const ARRIVAL = 1000

/** The state of a workout: recorded results and the draft. */
export function useWorkout(workout: WorkoutProps) {
  const queryClient = useQueryClient()
  const { scope } = workout
  const dayResults = useDayResults(
    scope,
    () => workout.program.id,
    () => workout.day.id,
  )
  const draft = useWorkoutDraft(() => ({
    mode: scope.name,
    programId: workout.program.id,
    dayId: workout.day.id,
    date: workout.learnDate ? UNDATED : workout.date,
  }))

  const allResults = computed(() => dayResults.data.value ?? [])
  const ofDate = computed(() =>
    allResults.value.filter(({ recordedDate }) => recordedDate === workout.date),
  )
  const { exercises, isRemoved } = useDayExercises(workout, draft, (entryId) =>
    ofDate.value.some(({ exerciseEntryId }) => exerciseEntryId === entryId),
  )
  watch(
    [exercises, () => draft.placeOf('')], // each date has a draft of its own
    ([exercises]) => {
      for (const entry of exercises) {
        const now = followMainExercise(draft.entered(entry.id), entry)
        if (now) draft.replace(entry.id, now)
      }
    },
    { immediate: true },
  )
  const blocks = computed(() =>
    orderWorkoutBlocks(
      groupConsecutiveBy(exercises.value, ({ exerciseGroupId }) => exerciseGroupId),
      draft.plan.value.exerciseOrder,
    ),
  )

  /** Fills fields missing in the service's result from the exercise entry. */
  function complete(result: ShownResult): ShownResult {
    const entry = exercises.value.find(({ id }) => id === result.exerciseEntryId)
    if (!entry) return result
    // For an exercise removed from the program the service reports it as a replacement of itself.
    const isItself = result.performedExercise?.exerciseId === entry.originalExerciseId
    const performedExercise = isItself ? null : result.performedExercise
    const isPlanned = result.queued?.isAsPlanned && result.sets.length === 0
    const sets = isPlanned
      ? buildSetsFromPrescription(toEffectiveEntry(entry, performedExercise))
      : result.sets
    return { ...result, performedExercise, sets }
  }
  const results = computed(
    () => new Map(ofDate.value.map((result) => [result.exerciseEntryId, complete(result)])),
  )
  // A card still shows the sets of its deleted result, which the draft hasn't any more.
  watch(results, (now, before) => {
    for (const entryId of before.keys()) if (!now.has(entryId)) draft.makeCardAnew(entryId)
  })
  const hasBegun = computed(
    () =>
      results.value.size > 0 ||
      draft.plan.value.hasBegun ||
      exercises.value.some(({ id }) => !isEmpty(draft.entered(id))),
  )
  const isRecorded = computed(() =>
    isDayRecorded(exercises.value, [...results.value.values()], workout.date),
  )

  /** States shown at once for exercises whose write is still being stored on the device. */
  const settling = shallowReactive(new Map<string, ExerciseState>())
  function stateOf(entryId: string): ExerciseState {
    const result = results.value.get(entryId)
    if (result) return result.status === 'Skipped' ? 'skipped' : 'done'
    return settling.get(entryId) ?? 'open'
  }

  /** Removes the entered values once the result is shown, so that the card never looks empty. */
  async function letGo(entryId: string): Promise<void> {
    letVideosFollow(queryClient, draft.placeOf(entryId))
    await until(() => results.value.has(entryId)).toBe(true, { timeout: ARRIVAL })
    draft.remove(entryId)
  }

  const adHoc = useClientAdHoc(workout, { draft, results, letGo })

  /** Exercises whose library pick is being submitted. */
  const sending = shallowReactive(new Set<string>())
  /** Exercises marked as done by the athlete but not recorded yet. */
  const saidToBeDone = shallowReactive(new Set<string>())

  const hasSets = (entryId: string): boolean => draft.entered(entryId).sets.some(isTyped)

  /** Whether the draft has anything to record; a note alone doesn't count. */
  function hasWork(entryId: string): boolean {
    const entered = draft.entered(entryId)
    const isOwnPick = adHoc.isOwnPick(entered.substitution)
    return hasSets(entryId) || hasVideos(entered) || isOwnPick || saidToBeDone.has(entryId)
  }

  const deloadReasonId = computed(() =>
    resolveDeloadReasonId(
      [...results.value.values()],
      workout.program.workoutDeloads,
      { trainingDayId: workout.day.id, recordedDate: workout.date },
      draft.plan.value.deloadReasonId,
    ),
  )

  const isDeload = () => deloadReasonId.value !== null
  const previousResults = useLastTimes(workout, exercises, allResults, isDeload, (entryId) => {
    const { substitution, correction } = draft.entered(entryId)
    const shown = correction
      ? correction.substitution
      : (results.value.get(entryId) ?? substitution)
    return shown?.performedExercise
  })

  /** The recorded sets of an exercise, or the entered ones. */
  const listSets = ({ id }: ProgramDayEntry): readonly WorkoutSet[] =>
    (results.value.get(id) ?? draft.entered(id)).sets

  /** Something was recorded on this page, so the athlete still has to press the finish button. */
  const hasRecordedHere = ref(false)
  const isOver = computed(() => isRecorded.value && !hasRecordedHere.value)
  const isCorrecting = computed(() =>
    exercises.value.some(({ id }) => draft.entered(id).correction !== undefined),
  )
  const isSettled = () => isRecorded.value && !isCorrecting.value && !workout.learnDate
  watch(
    () => isSettled() && !hasRecordedHere.value,
    (isOver) => isOver && draft.clear(),
    { immediate: true },
  )
  onScopeDispose(() => {
    if (isSettled()) draft.clear()
  })

  return {
    scope,
    /** The client to whose record videos are added; undefined when people film themselves. */
    filmedClientId: computed(() => (scope.isForClient ? workout.program.clientId : undefined)),
    adHoc,
    exercises,
    isRemoved,
    blocks,
    draft,
    dayResults,
    results,
    settling,
    sending,
    saidToBeDone,
    stateOf,
    /** Whether the athlete has typed any sets that aren't recorded yet. */
    hasSets,
    hasWork,
    letGo,
    hasBegun,
    previousResults,
    deloadReasonId,
    listSets,
    hasRecordedHere,
    /** All exercises were recorded before the page was opened, so only corrections are possible. */
    isOver,
    /** Effort scales hidden in the cards, by entry id. */
    hiddenScales: new Map<string, readonly EffortScale[]>(),
    /** Exercises with a running video upload. */
    uploading: shallowReactive(new Set<string>()),
  }
}

export type Workout = ReturnType<typeof useWorkout>

import { until } from '@vueuse/core'
import { computed, onScopeDispose, ref, shallowReactive, watch } from 'vue'

import { isSetRecorded } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import type { WorkoutSet } from '@/domain/workout'
import { groupConsecutiveBy } from '@/ui/groupConsecutiveBy'

import { useClientAdHoc } from '../adHoc/useClientAdHoc'
import { toEffectiveEntry } from '../card/effectiveEntry'
import type { EffortScale } from '../card/hiddenScales'
import { isDayRecorded } from '../dayRecorded'
import { useDayResults, type ShownResult } from '../dayResults'
import { isEmpty } from '../drafts/content'
import { UNDATED } from '../drafts/storage'
import { useWorkoutDraft } from '../drafts/useWorkoutDraft'
import { letVideosFollow } from '../lateVideos'
import { resolveDeloadReasonId } from './deload'
import { orderWorkoutBlocks } from './orderWorkoutBlocks'
import { buildSetsFromPrescription } from './plannedSets'
import { useDayExercises } from './useDayExercises'
import { useLastTimes } from './useLastTimes'
import type { WorkoutProps } from './workoutProps'

export type ExerciseState = 'open' | 'done' | 'skipped'

/** A result is on the screen a moment after the device has it. */
const ARRIVAL = 1000

/** How a workout stands: what is recorded of it, and what is entered and not recorded yet. */
export function useWorkout(workout: WorkoutProps) {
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
  const blocks = computed(() =>
    orderWorkoutBlocks(
      groupConsecutiveBy(exercises.value, ({ exerciseGroupId }) => exerciseGroupId),
      draft.plan.value.exerciseOrder,
    ),
  )

  /** What the service has left open, the exercise tells. */
  function complete(result: ShownResult): ShownResult {
    const entry = exercises.value.find(({ id }) => id === result.exerciseEntryId)
    if (!entry) return result
    // Once the exercise has left the program, the service takes it for a replacement of itself.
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
  const hasBegun = computed(
    () =>
      results.value.size > 0 ||
      draft.plan.value.hasBegun ||
      exercises.value.some(({ id }) => !isEmpty(draft.entered(id))),
  )
  const isRecorded = computed(() =>
    isDayRecorded(exercises.value, [...results.value.values()], workout.date),
  )

  /** Settled a moment ago: the device takes longer to store it than people wait for an answer. */
  const settling = shallowReactive(new Map<string, ExerciseState>())
  function stateOf(entryId: string): ExerciseState {
    const result = results.value.get(entryId)
    if (result) return result.status === 'Skipped' ? 'skipped' : 'done'
    return settling.get(entryId) ?? 'open'
  }

  /** What was entered goes when its result is on the screen. */
  async function letGo(entryId: string): Promise<void> {
    letVideosFollow(draft.placeOf(entryId))
    await until(() => results.value.has(entryId)).toBe(true, { timeout: ARRIVAL })
    draft.remove(entryId)
  }

  const adHoc = useClientAdHoc(workout, { draft, results, letGo })

  /** Free choices of a client that the service is being asked for. */
  const sending = shallowReactive(new Set<string>())
  /** The exercises that the athlete has called done, until they are recorded. */
  const saidToBeDone = shallowReactive(new Set<string>())

  /** Something that is to be recorded; a note alone says nothing of what was done. */
  function hasWork(entryId: string): boolean {
    const { sets, videos, substitution } = draft.entered(entryId)
    const isEntered = sets.some(isSetRecorded) || videos.length > 0
    return isEntered || adHoc.isOwnPick(substitution) || saidToBeDone.has(entryId)
  }

  const deloadReasonId = computed(() =>
    resolveDeloadReasonId(
      [...results.value.values()],
      workout.program.workoutDeloads,
      { trainingDayId: workout.day.id, recordedDate: workout.date },
      draft.plan.value.deloadReasonId,
    ),
  )

  const previousResults = useLastTimes(workout, exercises, allResults, (entryId) => {
    const result = results.value.get(entryId)
    return (result ?? draft.entered(entryId).substitution)?.performedExercise
  })

  /** What was done of an exercise, be it recorded or only entered. */
  const listSets = ({ id }: ProgramDayEntry): readonly WorkoutSet[] =>
    (results.value.get(id) ?? draft.entered(id)).sets

  /** Until the finish, which has something to sum up. */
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
    hasWork,
    letGo,
    hasBegun,
    previousResults,
    deloadReasonId,
    listSets,
    hasRecordedHere,
    /** All was recorded before: there is nothing left but to correct it. */
    isOver,
    /** What is switched off in the cards, by exercise. */
    hiddenScales: new Map<string, readonly EffortScale[]>(),
    /** The exercises whose videos are on their way. */
    uploading: shallowReactive(new Set<string>()),
  }
}

export type Workout = ReturnType<typeof useWorkout>

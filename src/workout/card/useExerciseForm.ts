import { computed, ref, shallowRef, watch, type ComputedRef, type Ref } from 'vue'

import type { ProgramDayEntry } from '@/domain/program'
import type {
  PerformedExercise,
  SubstitutionSelection,
  WorkoutAttachmentKey,
  WorkoutResult,
  WorkoutSet,
} from '@/domain/workout'

import type { ExerciseCardProps } from './cardProps'
import { toEffectiveEntry } from './effectiveEntry'
import { useReplacement, type Replacement } from './useReplacement'
import { useSetList, type SetList } from './useSetList'

interface Entered {
  sets?: readonly WorkoutSet[]
  note?: string
  videos?: readonly WorkoutAttachmentKey[]
  substitution?: SubstitutionSelection | null
}

export interface ExerciseForm {
  /** The exercise as it is done. */
  entry: ComputedRef<ProgramDayEntry>
  /** The last time with that exercise. */
  previous: ComputedRef<WorkoutResult | null>
  replacement: Replacement
  list: SetList
  note: Ref<string>
  initialVideos: readonly WorkoutAttachmentKey[]
  videos: Ref<readonly WorkoutAttachmentKey[]>
  isUploading: Ref<boolean>
}

/** The entry with what is done in its place, and the last time with that. */
export function useExerciseDone(
  card: ExerciseCardProps,
  getPerformed: () => PerformedExercise | null | undefined,
) {
  const prescribedId = computed(() => card.exercise.originalExerciseId)
  const exerciseId = computed(() => getPerformed()?.exerciseId ?? prescribedId.value)
  return {
    entry: computed(() => toEffectiveEntry(card.exercise, getPerformed())),
    exerciseId,
    // The host may still hold what was done with the exercise that has just been replaced.
    previous: computed(() => {
      const { previousResults = null } = card
      const previousId = previousResults?.performedExercise?.exerciseId ?? prescribedId.value
      return previousId === exerciseId.value ? previousResults : null
    }),
  }
}

/** What is entered of an exercise, be it to record it or to correct what is recorded. */
export function useExerciseForm(
  card: ExerciseCardProps,
  { sets = [], note = '', videos = [], substitution = null }: Entered,
  reportSets: (sets: WorkoutSet[]) => void = () => undefined,
): ExerciseForm {
  const replacement = useReplacement(substitution)
  const { entry, exerciseId, previous } = useExerciseDone(card, () => replacement.performed.value)

  const list = useSetList({
    source: computed(() => ({
      entry: entry.value,
      previous: previous.value,
      isDeload: card.deloadActive ?? false,
    })),
    // What an earlier visit left in the fields stays there, whichever exercise of its type is chosen.
    exerciseKey: computed(() =>
      sets.length > 0 ? `type ${entry.value.exerciseTypeId}` : (exerciseId.value ?? ''),
    ),
    initialSets: sets,
    report: reportSets,
  })
  watch(exerciseId, () => {
    list.release()
    list.reportAgain()
  })

  return {
    entry,
    previous,
    replacement,
    list,
    note: ref(note),
    initialVideos: videos,
    videos: shallowRef(videos),
    isUploading: ref(false),
  }
}

import { computed, ref, shallowRef, watch, type ComputedRef, type Ref } from 'vue'

import type { ProgramDayEntry } from '@/domain/program'
import type {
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
  videos: Ref<readonly WorkoutAttachmentKey[]>
  isUploading: Ref<boolean>
}

/** What is entered of an exercise, be it to record it or to correct what is recorded. */
export function useExerciseForm(
  card: ExerciseCardProps,
  { sets = [], note = '', videos = [], substitution = null }: Entered,
  reportSets: (sets: WorkoutSet[]) => void = () => undefined,
): ExerciseForm {
  const replacement = useReplacement(substitution)
  const { performed } = replacement
  const entry = computed(() => toEffectiveEntry(card.exercise, performed.value))
  const exerciseId = computed(() => performed.value?.exerciseId ?? '')

  // Until the host tells of the exercise that has just been chosen, it tells of the one before.
  const told = shallowRef<{ of: string; result: WorkoutResult | null }>()
  watch(
    () => card.previousResults ?? null,
    (result) => (told.value = { of: exerciseId.value, result }),
    { immediate: true },
  )
  const previous = computed(() => (told.value?.of === exerciseId.value ? told.value.result : null))

  const list = useSetList({
    source: computed(() => ({
      entry: entry.value,
      previous: previous.value,
      isDeload: card.deloadActive ?? false,
    })),
    // What the fields began with stays in them, whichever exercise of its type is chosen.
    exerciseKey: computed(() =>
      sets.length > 0 ? `type ${entry.value.exerciseTypeId}` : exerciseId.value,
    ),
    initialSets: sets,
    report: reportSets,
  })

  return {
    entry,
    previous,
    replacement,
    list,
    note: ref(note),
    videos: shallowRef(videos),
    isUploading: ref(false),
  }
}

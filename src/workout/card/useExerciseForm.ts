import { computed, ref, shallowRef, watch, type ComputedRef, type Ref } from 'vue'

import { emptyPrescription } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import { IntensityTechnique } from '@/domain/technique'
import type { SubstitutionSelection, WorkoutAttachmentKey, WorkoutResult } from '@/domain/workout'

import type { EnteredSet } from '../drafts/content'
import type { ExerciseCardProps } from './cardProps'
import { toEffectiveEntry } from './effectiveEntry'
import { hideScales, type EffortScale } from './hiddenScales'
import { useReplacement, type Replacement } from './useReplacement'
import { useSetList, type SetList } from './useSetList'

interface Entered {
  sets?: readonly EnteredSet[]
  /** It was recorded without sets, and has only those that are added. */
  beginsEmpty?: boolean
  hiddenScales?: readonly EffortScale[]
  note?: string
  videos?: readonly WorkoutAttachmentKey[]
  substitution?: SubstitutionSelection | null
  /** A replacement that is chosen elsewhere; nothing: here. */
  getGivenSubstitution?: () => SubstitutionSelection | null | undefined
}

const NO_PLAN = {
  prescription: emptyPrescription(),
  intensityTechniqueId: IntensityTechnique.None,
  individualSetPrescriptions: [],
}

export interface ExerciseForm {
  /** The exercise as it is done. */
  entry: ComputedRef<ProgramDayEntry>
  /** A client does something of another type: nobody has planned how. */
  isUnplanned: ComputedRef<boolean>
  /** The last time with that exercise. */
  previous: ComputedRef<WorkoutResult | null>
  replacement: Replacement
  list: SetList
  hiddenScales: Ref<readonly EffortScale[]>
  /** The sets as they are shown. */
  readSets: () => EnteredSet[]
  note: Ref<string>
  videos: Ref<readonly WorkoutAttachmentKey[]>
  isUploading: Ref<boolean>
}

/** What is entered of an exercise, be it to record it or to correct what is recorded. */
export function useExerciseForm(
  card: ExerciseCardProps,
  entered: Entered,
  reportSets: (sets: EnteredSet[]) => void = () => undefined,
): ExerciseForm {
  const { sets = [], beginsEmpty = false, note = '', videos = [] } = entered
  const { substitution = null, getGivenSubstitution } = entered
  const replacement = useReplacement(substitution, getGivenSubstitution)
  const { performed, isGiven } = replacement
  const isUnplanned = computed(
    () =>
      isGiven.value &&
      performed.value !== null &&
      performed.value.exerciseTypeId !== card.exercise.exerciseTypeId,
  )
  const entry = computed(() => ({
    ...toEffectiveEntry(card.exercise, performed.value),
    ...(isUnplanned.value && NO_PLAN),
  }))
  const exerciseId = computed(() => performed.value?.exerciseId ?? '')

  // Until the host tells of the exercise that has just been chosen, it tells of the one before.
  const told = shallowRef<{ of: string; result: WorkoutResult | null }>()
  watch(
    () => card.previousResults ?? null,
    (result) => (told.value = { of: exerciseId.value, result }),
    { immediate: true },
  )
  const previous = computed(() => (told.value?.of === exerciseId.value ? told.value.result : null))

  const hiddenScales = shallowRef(entered.hiddenScales ?? [])
  const list = useSetList({
    source: computed(() => ({
      entry: entry.value,
      previous: isUnplanned.value ? null : previous.value,
      isDeload: card.deloadActive ?? false,
    })),
    // What the fields began with stays in them, whichever exercise of its type is chosen.
    exerciseKey: computed(() =>
      sets.length > 0 || isGiven.value ? `type ${entry.value.exerciseTypeId}` : exerciseId.value,
    ),
    initialSets: sets,
    beginsEmpty,
    report: (sets) => reportSets(hideScales(sets, hiddenScales.value)),
  })
  watch(hiddenScales, list.reportAgain)
  // Whoever chooses a replacement elsewhere is told there that the values of another type go.
  watch(
    () => entry.value.exerciseTypeId,
    () => isGiven.value && list.forget(),
    { flush: 'sync' },
  )

  return {
    entry,
    isUnplanned,
    previous,
    replacement,
    list,
    hiddenScales,
    readSets: () => hideScales(list.shown.value.sets, hiddenScales.value),
    note: ref(note),
    videos: shallowRef(videos),
    isUploading: ref(false),
  }
}

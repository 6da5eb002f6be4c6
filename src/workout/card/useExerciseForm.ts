import { computed, ref, shallowRef, watch, type ComputedRef, type Ref } from 'vue'

import { emptyPrescription } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import { IntensityTechnique } from '@/domain/technique'
import type { SubstitutionSelection, WorkoutAttachmentKey, WorkoutResult } from '@/domain/workout'

import type { SetsByExercise } from '../drafts/content'
import type { EnteredSet } from '../drafts/enteredSet'
import type { ExerciseCardProps } from './cardProps'
import { toEffectiveEntry } from './effectiveEntry'
import { hideScales, type EffortScale } from './hiddenScales'
import { useReplacement, type Replacement } from './useReplacement'
import { useSetList, type SetList } from './useSetList'

interface Entered {
  sets?: readonly EnteredSet[]
  setAside?: SetsByExercise
  /** The sets were done, so they stay when another exercise is named. */
  areSetsDone?: boolean
  hiddenScales?: readonly EffortScale[]
  note?: string
  videos?: readonly WorkoutAttachmentKey[]
  substitution?: SubstitutionSelection | null
  /** The replacement chosen outside of this form; left out when the form itself lets choose one. */
  getGivenSubstitution?: () => SubstitutionSelection | null | undefined
}

const NO_PLAN = {
  prescription: emptyPrescription(),
  intensityTechniqueId: IntensityTechnique.None,
  individualSetPrescriptions: [],
}

export interface ExerciseForm {
  /** The entry with the chosen replacement. */
  entry: ComputedRef<ProgramDayEntry>
  /** The client's replacement is of another type, so it has no prescription. */
  isUnplanned: ComputedRef<boolean>
  /** The previous result of the exercise to be done. */
  previous: ComputedRef<WorkoutResult | null>
  replacement: Replacement
  list: SetList
  hiddenScales: Ref<readonly EffortScale[]>
  /** The sets as shown, prefilled values included. */
  readSets: () => EnteredSet[]
  note: Ref<string>
  videos: Ref<readonly WorkoutAttachmentKey[]>
  isUploading: Ref<boolean>
  /** A video was made that isn't uploaded yet. */
  hasWaitingVideo: Ref<boolean>
}

/** The state of an exercise's fields, for recording and for corrections. */
export function useExerciseForm(
  card: ExerciseCardProps,
  entered: Entered,
  reportSets: (sets: EnteredSet[], setAside: SetsByExercise) => void = () => undefined,
): ExerciseForm {
  const { sets = [], setAside = {}, areSetsDone = false, note = '', videos = [] } = entered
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

  // Right after a new choice the prop still holds the previous exercise's result: ignore that one.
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
    exerciseKey: exerciseId,
    initialSets: sets,
    initialSetAside: setAside,
    report: (sets, setAside) => reportSets(hideScales(sets, hiddenScales.value), setAside),
  })
  watch(hiddenScales, list.reportAgain)
  watch(
    [exerciseId, () => entry.value.exerciseTypeId, isGiven],
    ([id, type, isGivenNow], [formerId, formerType, wasGiven]) => {
      if (id === formerId) return
      // Also when the trainer ends free replacements by offering alternatives.
      const isPageChoice = isGivenNow || wasGiven
      if (type === formerType && (isPageChoice || areSetsDone)) list.takeOver(formerId)
      // The page's dialog has warned that an exercise of another type removes the values.
      else if (type !== formerType && isGivenNow) list.forget()
    },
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
    hasWaitingVideo: ref(false),
  }
}

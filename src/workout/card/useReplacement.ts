import { computed, ref, shallowRef, useId, type ComputedRef, type Ref } from 'vue'

import type { PerformedExercise, SubstitutionSelection } from '@/domain/workout'
import { toast } from '@/ui/toast'

import type { ChosenExercise } from '../substitution/libraryPick'

export interface Replacement {
  /** Null: the prescribed exercise. */
  performed: ComputedRef<PerformedExercise | null>
  /** It was chosen elsewhere, and is only shown here. */
  isGiven: ComputedRef<boolean>
  reason: Ref<string>
  reasonFieldId: string
  selection: ComputedRef<SubstitutionSelection | null>
  /** Somebody has passed over the reason. */
  isReasonMissed: Ref<boolean>
  choose: (exercise: ChosenExercise | null) => void
  /** Without a reason people are led to its field. */
  checkReason: () => boolean
}

/** What is done instead of the prescribed exercise, and why. Nothing given: it is chosen here. */
export function useReplacement(
  initial: SubstitutionSelection | null,
  getGiven: () => SubstitutionSelection | null | undefined = () => undefined,
): Replacement {
  const given = computed(getGiven)
  // What was given is taken back there too: it must not come back as a choice made here.
  const own = given.value === undefined ? initial : null
  const chosen = shallowRef<ChosenExercise | null>(own)
  const reason = ref(own?.substitutionReason ?? '')
  const isReasonMissed = ref(false)
  const reasonFieldId = useId()
  const selection = computed(() => {
    if (given.value !== undefined) return given.value
    return chosen.value && { ...chosen.value, substitutionReason: reason.value.trim() }
  })

  return {
    performed: computed(() => selection.value?.performedExercise ?? null),
    isGiven: computed(() => given.value !== undefined),
    reason,
    reasonFieldId,
    selection,
    isReasonMissed,
    choose(exercise) {
      chosen.value = exercise
      reason.value = ''
      isReasonMissed.value = false
    },
    checkReason() {
      if (selection.value?.substitutionReason !== '') return true
      isReasonMissed.value = true
      document.getElementById(reasonFieldId)?.focus()
      toast.error('Укажите причину замены упражнения')
      return false
    },
  }
}

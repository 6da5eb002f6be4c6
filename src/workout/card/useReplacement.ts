import { computed, ref, shallowRef, useId, type ComputedRef, type Ref } from 'vue'

import type { PerformedExercise, SubstitutionSelection } from '@/domain/workout'
import { toast } from '@/ui/toast'

import type { ChosenExercise } from '../substitution/libraryPick'

export interface Replacement {
  /** The replacement; null when the athlete does the prescribed exercise itself. */
  performed: ComputedRef<PerformedExercise | null>
  /** The replacement was chosen outside of the card and is only shown here. */
  isGiven: ComputedRef<boolean>
  reason: Ref<string>
  reasonFieldId: string
  selection: ComputedRef<SubstitutionSelection | null>
  /** Saving was tried without a reason. */
  isReasonMissed: Ref<boolean>
  choose: (exercise: ChosenExercise | null) => void
  /** False if the replacement lacks its reason; then focuses that field. */
  checkReason: () => boolean
}

/** The replacement and its reason. When `getGiven` returns undefined, both are chosen in the card. */
export function useReplacement(
  initial: SubstitutionSelection | null,
  getGiven: () => SubstitutionSelection | null | undefined = () => undefined,
): Replacement {
  const given = computed(getGiven)
  // A replacement given from outside is also removed there: don't keep it as the card's own choice.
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

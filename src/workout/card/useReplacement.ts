import { computed, ref, shallowRef, useId, type ComputedRef, type Ref } from 'vue'

import type { AllowedSubstitution } from '@/domain/program'
import type { PerformedExercise, SubstitutionSelection } from '@/domain/workout'
import { toast } from '@/ui/toast'

import { toPerformedExercise } from './effectiveEntry'

export interface Replacement {
  /** Null: the prescribed exercise. */
  performed: ComputedRef<PerformedExercise | null>
  reason: Ref<string>
  reasonFieldId: string
  selection: ComputedRef<SubstitutionSelection | null>
  /** Somebody has passed over the reason. */
  isReasonMissed: Ref<boolean>
  choose: (alternative: AllowedSubstitution | null) => void
  /** Without a reason people are led to its field. */
  checkReason: () => boolean
}

/** What is done instead of the prescribed exercise, and why. */
export function useReplacement(initial: SubstitutionSelection | null): Replacement {
  const chosen = shallowRef<Omit<SubstitutionSelection, 'substitutionReason'> | null>(initial)
  const reason = ref(initial?.substitutionReason ?? '')
  const isReasonMissed = ref(false)
  const reasonFieldId = useId()
  const selection = computed(
    () => chosen.value && { ...chosen.value, substitutionReason: reason.value.trim() },
  )

  return {
    performed: computed(() => chosen.value?.performedExercise ?? null),
    reason,
    reasonFieldId,
    selection,
    isReasonMissed,
    choose(alternative) {
      chosen.value = alternative && {
        allowedSubstitutionId: alternative.id,
        performedExercise: toPerformedExercise(alternative),
      }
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

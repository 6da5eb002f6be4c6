import type { SubstitutionSelection } from '@/domain/workout'

const AS_PRESCRIBED = {
  allowedSubstitutionId: null,
  substitutionReason: null,
  performedExercise: null,
}

/** What a correction says of the exercise that was done: nothing at all leaves it as it is. */
export function toSubstitutionFields(substitution: SubstitutionSelection | null | undefined) {
  return substitution === undefined ? {} : { ...AS_PRESCRIBED, ...substitution }
}

import type { SubstitutionSelection } from '@/domain/workout'

const AS_PRESCRIBED = {
  allowedSubstitutionId: null,
  substitutionReason: null,
  performedExercise: null,
}

/** The fields of a correction that change the performed exercise; undefined leaves it unchanged. */
export function toSubstitutionFields(substitution: SubstitutionSelection | null | undefined) {
  return substitution === undefined ? {} : { ...AS_PRESCRIBED, ...substitution }
}

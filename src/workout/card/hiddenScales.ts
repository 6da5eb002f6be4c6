import type { EnteredSet } from '../drafts/enteredSet'

/** Numeric effort scales; each can be switched off for an exercise. */
export type EffortScale = 'RPE' | 'RIR'

/** Clears the values of hidden scales, so that they aren't recorded. */
export const hideScales = (
  sets: readonly EnteredSet[],
  hidden: readonly EffortScale[],
): EnteredSet[] =>
  sets.map((set) => ({
    ...set,
    rpe: hidden.includes('RPE') ? null : set.rpe,
    rir: hidden.includes('RIR') ? null : set.rir,
  }))

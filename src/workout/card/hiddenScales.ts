import type { EnteredSet } from '../drafts/content'

/** The numbers for how hard a set was; each can be switched off for an exercise. */
export type EffortScale = 'RPE' | 'RIR'

/** What a card does not show, it does not tell. */
export const hideScales = (
  sets: readonly EnteredSet[],
  hidden: readonly EffortScale[],
): EnteredSet[] =>
  sets.map((set) => ({
    ...set,
    rpe: hidden.includes('RPE') ? null : set.rpe,
    rir: hidden.includes('RIR') ? null : set.rir,
  }))

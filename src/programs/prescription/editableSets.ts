import type { PlannedSet } from '@/domain/prescription'
import { ClientFeedbackMode } from '@/domain/program'
import {
  IntensityTechnique,
  readEarlierWeights,
  techniqueOf,
  type StrengthTargets,
} from '@/domain/technique'

export interface EditableSetPrescription extends StrengthTargets {
  setNumber: number
  intensityTechniqueId: number
  /** The targets before a technique was chosen. */
  ordinary?: StrengthTargets
}

export const pickTargets = (set: StrengthTargets): StrengthTargets => {
  const { repsMin, repsMax, weight, rpe, rir, restSeconds } = set
  return { repsMin, repsMax, weight, rpe, rir, restSeconds }
}

export const toEditableSet = (set: PlannedSet, index: number): EditableSetPrescription => ({
  ...pickTargets(set),
  setNumber: index + 1,
  intensityTechniqueId: set.intensityTechniqueId,
})

/** For a mini-set, the first set of its technique, which determines its weight; else undefined. */
export function findActivationSet(
  sets: readonly EditableSetPrescription[],
  index: number,
): EditableSetPrescription | undefined {
  const technique = sets[index]?.intensityTechniqueId
  return techniqueOf(technique).hasOneWeight
    ? sets.slice(0, index).find((set) => set.intensityTechniqueId === technique)
    : undefined
}

/** Mini-sets have no weight field: they get the weight of their activation set. */
export const giveMiniSetsTheirWeight = (
  sets: readonly EditableSetPrescription[],
): EditableSetPrescription[] =>
  sets.map((set, index) => ({ ...set, weight: (findActivationSet(sets, index) ?? set).weight }))

/** New sets copy the last one, including its technique. */
export function resizeSets(
  sets: readonly EditableSetPrescription[],
  count: number,
): EditableSetPrescription[] {
  const last = sets.at(-1)
  if (!last || count <= sets.length) return sets.slice(0, count)
  const added = Array.from({ length: count - sets.length }, (_, index) => ({
    ...last,
    setNumber: sets.length + index + 1,
  }))
  return [...sets, ...added]
}

/** Removing a technique restores the former targets or, if there are none, those of the first set. */
export function changeTechnique(
  edited: readonly EditableSetPrescription[],
  index: number,
  technique: number,
  feedbackMode: ClientFeedbackMode,
): EditableSetPrescription[] {
  const sets = giveMiniSetsTheirWeight(edited)
  const set = sets[index]
  if (!set) return sets
  const isOrdinary = set.intensityTechniqueId === IntensityTechnique.None
  const ordinary = isOrdinary ? pickTargets(set) : set.ordinary
  const changed = { ...set, intensityTechniqueId: technique, ordinary }
  if (technique === IntensityTechnique.None) {
    return sets.with(index, { ...changed, ...(ordinary ?? pickTargets(sets[0] ?? set)) })
  }
  const usual = techniqueOf(technique).plan(readEarlierWeights(sets.slice(0, index), technique))
  const hasEffort = feedbackMode === ClientFeedbackMode.Advanced
  return sets.with(index, { ...changed, ...usual, ...(!hasEffort && { rpe: null, rir: null }) })
}

import { IntensityTechnique, type PlannedSet, type SetTargets } from '@/domain/prescription'
import { ClientFeedbackMode } from '@/domain/program'

export type TypedTargets = Pick<
  SetTargets,
  'repsMin' | 'repsMax' | 'weight' | 'rpe' | 'rir' | 'restSeconds'
>

export interface EditableSetPrescription extends TypedTargets {
  setNumber: number
  intensityTechniqueId: IntensityTechnique
  /** What it had before it got a technique. */
  ordinary?: TypedTargets
}

export const pickTargets = (set: TypedTargets): TypedTargets => {
  const { repsMin, repsMax, weight, rpe, rir, restSeconds } = set
  return { repsMin, repsMax, weight, rpe, rir, restSeconds }
}

export const toEditableSet = (set: PlannedSet, index: number): EditableSetPrescription => ({
  ...pickTargets(set),
  setNumber: index + 1,
  intensityTechniqueId: set.intensityTechniqueId,
})

/** The myo-reps set that a mini-set follows; none for any other set. */
export function findActivationSet(
  sets: readonly EditableSetPrescription[],
  index: number,
): EditableSetPrescription | undefined {
  const isMyoReps = (set?: EditableSetPrescription) =>
    set?.intensityTechniqueId === IntensityTechnique.MyoReps
  return isMyoReps(sets[index]) ? sets.slice(0, index).find(isMyoReps) : undefined
}

/** Nobody can type the weight of a mini-set: it goes on with that of its activation. */
export const giveMiniSetsTheirWeight = (
  sets: readonly EditableSetPrescription[],
): EditableSetPrescription[] =>
  sets.map((set, index) => ({ ...set, weight: (findActivationSet(sets, index) ?? set).weight }))

/** New sets are like the last one, its technique included. */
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

/** How a technique is usually done. */
function techniqueDefaults(
  sets: readonly EditableSetPrescription[],
  index: number,
  technique: IntensityTechnique,
  feedbackMode: ClientFeedbackMode,
): Partial<TypedTargets> {
  const effort = (rpe: number, rir: number) =>
    feedbackMode === ClientFeedbackMode.Advanced ? { rpe, rir } : { rpe: null, rir: null }

  if (technique === IntensityTechnique.DropSet) {
    const before = sets[index - 1]?.weight
    const weight = before ? { weight: Math.round(before * 0.75) } : {}
    return { ...effort(10, 0), restSeconds: null, ...weight }
  }
  const activation = sets
    .slice(0, index)
    .find((set) => set.intensityTechniqueId === IntensityTechnique.MyoReps)
  if (!activation) return { repsMin: 12, repsMax: 15, ...effort(8, 1) }
  const weight = activation.weight ? { weight: activation.weight } : {}
  return { repsMin: 3, repsMax: 5, restSeconds: 10, rpe: null, rir: null, ...weight }
}

/** A set without a technique is again what it was before, else what the first one is. */
export function changeTechnique(
  edited: readonly EditableSetPrescription[],
  index: number,
  technique: IntensityTechnique,
  feedbackMode: ClientFeedbackMode,
): EditableSetPrescription[] {
  const sets = giveMiniSetsTheirWeight(edited)
  const set = sets[index]
  if (!set) return sets
  const isOrdinary = set.intensityTechniqueId === IntensityTechnique.None
  const ordinary = isOrdinary ? pickTargets(set) : set.ordinary
  const targets =
    technique === IntensityTechnique.None
      ? (ordinary ?? pickTargets(sets[0] ?? set))
      : techniqueDefaults(sets, index, technique, feedbackMode)
  return sets.with(index, { ...set, ...targets, intensityTechniqueId: technique, ordinary })
}

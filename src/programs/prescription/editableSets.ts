import { IntensityTechnique, type PlannedSet } from '@/domain/prescription'
import { ClientFeedbackMode } from '@/domain/program'

export type EditableSetPrescription = Pick<
  PlannedSet,
  | 'setNumber'
  | 'repsMin'
  | 'repsMax'
  | 'weight'
  | 'rpe'
  | 'rir'
  | 'restSeconds'
  | 'intensityTechniqueId'
>

export function toEditableSet(set: PlannedSet, index: number): EditableSetPrescription {
  const { repsMin, repsMax, weight, rpe, rir, restSeconds, intensityTechniqueId } = set
  const setNumber = index + 1
  return { setNumber, repsMin, repsMax, weight, rpe, rir, restSeconds, intensityTechniqueId }
}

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

/** The myo-reps set that a mini-set follows; none for any other set. */
export function findActivationSet(
  sets: readonly EditableSetPrescription[],
  index: number,
): EditableSetPrescription | undefined {
  const isMyoReps = (set?: EditableSetPrescription) =>
    set?.intensityTechniqueId === IntensityTechnique.MyoReps
  return isMyoReps(sets[index]) ? sets.slice(0, index).find(isMyoReps) : undefined
}

/** How a technique is usually done. */
export function techniqueDefaults(
  sets: readonly EditableSetPrescription[],
  index: number,
  technique: IntensityTechnique,
  feedbackMode: ClientFeedbackMode,
): Partial<EditableSetPrescription> {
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

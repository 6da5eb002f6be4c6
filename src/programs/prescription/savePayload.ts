/*
 * Turns the edited values of one exercise into the request body that saves them. `toSavePayload`
 * picks a builder by exercise type, and each builder starts from an empty prescription, so targets
 * of another type become null even if the editor still holds them. Strength exercises get one row
 * per set plus common targets derived from those rows; the other types get common targets only.
 */
import { ExerciseType, rowOfType } from '@/domain/exercise'
import {
  emptyPrescription,
  type IndividualSetPrescription,
  type Prescription,
  type PrescriptionSavePayload,
} from '@/domain/prescription'
import { IntensityTechnique, techniqueOf, type StrengthTargets } from '@/domain/technique'

import { giveMiniSetsTheirWeight, pickTargets, type EditableSetPrescription } from './editableSets'

/**
 * The set count is taken out because a single row has none. `pickTargets` must be spread after the
 * nulls, or they would overwrite its values. A plain set's technique, 0, becomes null here, unlike
 * in the payload itself, which uses `None`.
 */
function toStoredSet(set: EditableSetPrescription): IndividualSetPrescription {
  const { sets: _, ...nothing } = emptyPrescription()
  return {
    ...nothing,
    ...pickTargets(set),
    setNumber: set.setNumber,
    intensityTechniqueId: set.intensityTechniqueId || null,
  }
}

/** The first set's target; null if any set has none, since such a set would inherit this one. */
function findSharedTarget(
  sets: readonly IndividualSetPrescription[],
  target: keyof StrengthTargets,
): number | null {
  const canRest = ({ intensityTechniqueId }: IndividualSetPrescription) =>
    !techniqueOf(intensityTechniqueId).isWithoutRest
  // Sets whose technique allows no rest are left out, so that their missing rest doesn't prevent a
  // common one.
  const having = target === 'restSeconds' ? sets.filter(canRest) : sets
  // Minimums of 8, 8 and 10 give 8, and the third row keeps its own 10; 8, null and 10 give null.
  // No sets at all give null too.
  return having.some((set) => set[target] === null) ? null : (having[0]?.[target] ?? null)
}

function saveStrength(
  prescription: Prescription,
  edited: readonly EditableSetPrescription[],
): PrescriptionSavePayload {
  // Mini-sets need their weight first: a null there would make the common weight null and leave
  // their rows without one.
  const sets = giveMiniSetsTheirWeight(edited).map(toStoredSet)
  // Read from the edited sets, since the rows already have null in place of `None`. Without sets
  // it is `None`.
  const technique = edited[0]?.intensityTechniqueId ?? IntensityTechnique.None
  const isShared = edited.every((set) => set.intensityTechniqueId === technique)
  return {
    ...emptyPrescription(),
    sets: prescription.sets,
    repsMin: findSharedTarget(sets, 'repsMin'),
    repsMax: findSharedTarget(sets, 'repsMax'),
    rpe: findSharedTarget(sets, 'rpe'),
    rir: findSharedTarget(sets, 'rir'),
    restSeconds: findSharedTarget(sets, 'restSeconds'),
    weight: findSharedTarget(sets, 'weight'),
    intensityTechniqueId: isShared ? technique : IntensityTechnique.None,
    individualSetPrescriptions: sets,
  }
}

const withoutOwnSets = (targets: Partial<Prescription>): PrescriptionSavePayload => ({
  ...emptyPrescription(),
  ...targets,
  intensityTechniqueId: IntensityTechnique.None,
  individualSetPrescriptions: [],
})

type Save = (
  prescription: Prescription,
  sets: readonly EditableSetPrescription[],
) => PrescriptionSavePayload

/** The request body by exercise type, without targets of other types. */
const PAYLOADS: Readonly<Record<ExerciseType, Save>> = {
  [ExerciseType.Strength]: saveStrength,
  // Of the two effort targets only RPE is sent; RIR stays null.
  [ExerciseType.Cardio]: (prescription) => {
    const { sets, rpe, restSeconds, durationSeconds, distanceMeters } = prescription
    const { targetHrMin, targetHrMax } = prescription
    const targets = { durationSeconds, distanceMeters, targetHrMin, targetHrMax }
    return withoutOwnSets({ sets, rpe, restSeconds, ...targets })
  },
  // Passes on both the range and the hold, so the editor must already have cleared the one that
  // isn't used.
  [ExerciseType.Mobility]: ({ sets, repsMin, repsMax, restSeconds, holdSeconds }) =>
    withoutOwnSets({ sets, repsMin, repsMax, restSeconds, holdSeconds }),
}

/**
 * `edited` stands for the prescription and its sets, in the order that `Save` takes them.
 */
export const toSavePayload = (typeId: ExerciseType, ...edited: Parameters<Save>) =>
  rowOfType(PAYLOADS, typeId)(...edited)

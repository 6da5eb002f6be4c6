import { ExerciseType } from '@/domain/exercise'
import {
  emptyPrescription,
  type IndividualSetPrescription,
  type Prescription,
  type PrescriptionSavePayload,
} from '@/domain/prescription'
import { IntensityTechnique, techniqueOf, type StrengthTargets } from '@/domain/technique'

import { giveMiniSetsTheirWeight, pickTargets, type EditableSetPrescription } from './editableSets'

function toStoredSet(set: EditableSetPrescription): IndividualSetPrescription {
  const { sets: _, ...nothing } = emptyPrescription()
  return {
    ...nothing,
    ...pickTargets(set),
    setNumber: set.setNumber,
    intensityTechniqueId: set.intensityTechniqueId || null,
  }
}

/**
 * The target of the exercise as a whole. It stands in for what a set lacks, so it has to be missing
 * as soon as one set is to be without it.
 */
function findSharedTarget(
  sets: readonly IndividualSetPrescription[],
  target: keyof StrengthTargets,
): number | null {
  const canRest = ({ intensityTechniqueId }: IndividualSetPrescription) =>
    !techniqueOf(intensityTechniqueId).isWithoutRest
  const having = target === 'restSeconds' ? sets.filter(canRest) : sets
  return having.some((set) => set[target] === null) ? null : (having[0]?.[target] ?? null)
}

function saveStrength(
  prescription: Prescription,
  edited: readonly EditableSetPrescription[],
): PrescriptionSavePayload {
  const sets = giveMiniSetsTheirWeight(edited).map(toStoredSet)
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

/** What cardio and mobility keep; the targets of other types go. */
function keepTargets(typeId: ExerciseType, prescription: Prescription): Prescription {
  const { sets, repsMin, repsMax, rpe, restSeconds, holdSeconds } = prescription
  if (typeId === ExerciseType.Mobility) {
    return { ...emptyPrescription(), sets, repsMin, repsMax, restSeconds, holdSeconds }
  }
  const { durationSeconds, targetHrMin, targetHrMax, distanceMeters } = prescription
  return {
    ...emptyPrescription(),
    sets,
    rpe,
    restSeconds,
    durationSeconds,
    targetHrMin,
    targetHrMax,
    distanceMeters,
  }
}

export function toSavePayload(
  typeId: ExerciseType,
  prescription: Prescription,
  sets: readonly EditableSetPrescription[],
): PrescriptionSavePayload {
  if (typeId === ExerciseType.Cardio || typeId === ExerciseType.Mobility) {
    return {
      ...keepTargets(typeId, prescription),
      intensityTechniqueId: IntensityTechnique.None,
      individualSetPrescriptions: [],
    }
  }
  return saveStrength(prescription, sets)
}

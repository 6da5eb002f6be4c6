import type { IntensityTechnique } from './enumerations'

/** The targets of one set. Null means that the target is not prescribed. */
export interface SetTargets {
  repsMin: number | null
  repsMax: number | null
  /** 1 to 10 in steps of 0.5; 10 is failure. */
  rpe: number | null
  /** Repetitions in reserve, 0 to 5 in steps of 0.5. */
  rir: number | null
  /** Not edited here: sent back as it came. */
  tempo: unknown
  restSeconds: number | null
  /** Kilograms. */
  weight: number | null
  durationSeconds: number | null
  targetHrMin: number | null
  targetHrMax: number | null
  distanceMeters: number | null
  /** Not null: a mobility exercise is held, not repeated. */
  holdSeconds: number | null
}

/** What is planned for one exercise of a training day. */
export interface Prescription extends SetTargets {
  sets: number
}

/** One set with targets of its own; a null target follows the entry's prescription. */
export interface IndividualSetPrescription extends SetTargets {
  /** From 1. */
  setNumber: number
  intensityTechniqueId: IntensityTechnique | null
}

export interface PrescriptionSavePayload extends Prescription {
  /** The technique that all sets share, else None. */
  intensityTechniqueId: IntensityTechnique
  /** One row for each set of a strength exercise, none for the other types. */
  individualSetPrescriptions: IndividualSetPrescription[]
}

export function emptyPrescription(): Prescription {
  return {
    sets: 1,
    repsMin: null,
    repsMax: null,
    rpe: null,
    rir: null,
    tempo: null,
    restSeconds: null,
    weight: null,
    durationSeconds: null,
    targetHrMin: null,
    targetHrMax: null,
    distanceMeters: null,
    holdSeconds: null,
  }
}

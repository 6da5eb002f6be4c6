/*
 * Sample exercises for tests: a main exercise, an alternative to it and a builder of individual
 * sets, all made from the same base values.
 */
import { emptyPrescription, type IndividualSetPrescription } from '@/domain/prescription'
import type { AllowedSubstitution, ProgramDayEntry } from '@/domain/program'

/**
 * The readonly list of muscle groups is copied by each sample that spreads these details, which
 * gives it a mutable array as its type requires.
 */
const details = {
  exerciseTypeId: 1,
  exerciseTypeName: 'Силовое',
  muscleGroups: [{ id: 1, name: 'Грудь' }],
  equipmentTypeId: 1,
  equipmentTypeName: 'Штанга',
  description: null,
  videoUrl: null,
} as const

/** Three equal sets of 8 to 12 repetitions with 80 kg. */
export const benchPress: ProgramDayEntry = {
  ...details,
  muscleGroups: [...details.muscleGroups],
  id: 'bench-press',
  order: 1,
  exerciseName: 'Жим штанги лёжа',
  videoFileUrl: null,
  exerciseGroupId: null,
  note: null,
  prescription: {
    ...emptyPrescription(),
    sets: 3,
    repsMin: 8,
    repsMax: 12,
    weight: 80,
    restSeconds: 120,
  },
  intensityTechniqueId: 0,
  intensityTechniqueName: 'None',
  individualSetPrescriptions: [],
}

/** An individual set. Missing targets follow the exercise's. */
export function ownSet(
  setNumber: number,
  targets: Partial<IndividualSetPrescription> = {},
): IndividualSetPrescription {
  // The number of sets is dropped, since an individual set is described by its own number instead.
  const { sets: _, ...nothing } = emptyPrescription()
  // Order matters: targets may replace the technique, but never setNumber. For example, ownSet(2,
  // { weight: 85 }) gives set 2 with 85 kg and no technique.
  return { ...nothing, intensityTechniqueId: null, ...targets, setNumber }
}

export const dumbbellPress: AllowedSubstitution = {
  ...details,
  muscleGroups: [...details.muscleGroups],
  id: 'dumbbell-press',
  order: 1,
  exerciseId: 'library-dumbbell-press',
  exerciseName: 'Жим гантелей',
  videoKey: null,
  prescriptionOverride: null,
}

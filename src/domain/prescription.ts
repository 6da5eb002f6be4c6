import { ExerciseType, isBodyweightEquipment, rowOfType } from './exercise'
import {
  IntensityTechnique,
  techniqueOf,
  type SpecialTechnique,
  type StrengthTargets,
} from './technique'
import type { WorkoutSet } from './workout'

/** The targets of one set. Null means that the target is not prescribed. */
export interface SetTargets extends StrengthTargets {
  /** The application can't edit the tempo, and sends it back unchanged. */
  tempo: unknown
  durationSeconds: number | null
  targetHrMin: number | null
  targetHrMax: number | null
  distanceMeters: number | null
  /** Only set if a mobility exercise is held instead of repeated. */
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
  intensityTechniqueId: number | null
}

export interface PrescriptionSavePayload extends Prescription {
  /** The technique that all sets share, else None. */
  intensityTechniqueId: number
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

const USUAL_TARGETS: Readonly<Record<ExerciseType, Partial<Prescription>>> = {
  [ExerciseType.Strength]: { repsMin: 8, repsMax: 12, restSeconds: 120 },
  [ExerciseType.Cardio]: { durationSeconds: 1200, targetHrMin: 120, targetHrMax: 140 },
  [ExerciseType.Mobility]: { sets: 2, restSeconds: 30, holdSeconds: 30 },
}

export const defaultPrescriptionForType = (
  exerciseTypeId: ExerciseType | null | undefined,
): Prescription => ({ ...emptyPrescription(), ...rowOfType(USUAL_TARGETS, exerciseTypeId) })

/** The prescription of a new exercise of this type; all its sets are alike. */
export const defaultWorkForType = (exerciseTypeId: ExerciseType) => ({
  prescription: defaultPrescriptionForType(exerciseTypeId),
  intensityTechniqueId: IntensityTechnique.None,
  individualSetPrescriptions: [],
})

type TypeId = number | null | undefined

export const isStrengthType = (typeId: TypeId): boolean => typeId === ExerciseType.Strength
export const isCardioType = (typeId: TypeId): boolean => typeId === ExerciseType.Cardio
export const isMobilityType = (typeId: TypeId): boolean => typeId === ExerciseType.Mobility

/** A weight alone doesn't count: the workout page fills it in beforehand. */
export function isSetRecorded(
  set: Pick<WorkoutSet, 'reps' | 'durationSeconds' | 'distanceMeters' | 'holdSeconds'>,
): boolean {
  const done = [set.reps, set.durationSeconds, set.distanceMeters, set.holdSeconds]
  return done.some((value) => (value ?? 0) > 0)
}

/** What entries and alternatives with a prescription of their own have in common. */
interface Prescribed {
  prescription: Pick<Prescription, 'weight'>
  individualSetPrescriptions?: readonly Pick<IndividualSetPrescription, 'weight'>[] | null
  equipmentTypeId: number | null
}

/** A weight of 0 and body weight count as weights. */
export function hasAnyWeight(entry: Prescribed): boolean {
  const targets = [entry.prescription, ...(entry.individualSetPrescriptions ?? [])]
  return (
    targets.some(({ weight }) => weight !== null) || isBodyweightEquipment(entry.equipmentTypeId)
  )
}

/** One set as it is to be done. */
export interface PlannedSet extends SetTargets {
  /** From 1. */
  setNumber: number
  intensityTechniqueId: number
}

interface SetPlan {
  prescription: Prescription
  intensityTechniqueId: number | null
  individualSetPrescriptions?: readonly IndividualSetPrescription[] | null
}

function plan(
  entry: SetPlan,
  setNumber: number,
  own: IndividualSetPrescription | undefined,
): PlannedSet {
  const intensityTechniqueId = (own ?? entry).intensityTechniqueId ?? IntensityTechnique.None
  const target = <Key extends keyof SetTargets>(key: Key): SetTargets[Key] =>
    own?.[key] ?? entry.prescription[key]
  return {
    setNumber,
    intensityTechniqueId,
    repsMin: target('repsMin'),
    repsMax: target('repsMax'),
    rpe: target('rpe'),
    rir: target('rir'),
    tempo: target('tempo'),
    restSeconds: techniqueOf(intensityTechniqueId).isWithoutRest ? null : target('restSeconds'),
    weight: target('weight'),
    durationSeconds: target('durationSeconds'),
    targetHrMin: target('targetHrMin'),
    targetHrMax: target('targetHrMax'),
    distanceMeters: target('distanceMeters'),
    holdSeconds: target('holdSeconds'),
  }
}

/** The targets of one set, also for sets beyond the planned number. */
export const planSet = (entry: SetPlan, setNumber: number): PlannedSet =>
  plan(
    entry,
    setNumber,
    entry.individualSetPrescriptions?.find((set) => set.setNumber === setNumber),
  )

/** Individual sets, if any, determine the number of sets; their null targets follow the exercise's. */
export function planSets(entry: SetPlan): PlannedSet[] {
  const own = entry.individualSetPrescriptions ?? []
  if (own.length > 0) return own.map((set) => plan(entry, set.setNumber, set))
  return Array.from({ length: entry.prescription.sets }, (_, index) =>
    plan(entry, index + 1, undefined),
  )
}

/** The techniques that the sets of an exercise use. */
export function listTechniques(entry: SetPlan): SpecialTechnique[] {
  const used = [entry, ...planSets(entry)].map(({ intensityTechniqueId }) => intensityTechniqueId)
  return Object.values(IntensityTechnique)
    .filter((technique) => technique !== IntensityTechnique.None)
    .filter((technique) => used.includes(technique))
}

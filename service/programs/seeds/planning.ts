import { type IndividualSetPrescription, emptyPrescription } from '@/domain/prescription'
import type { ClientFeedbackMode, TrainingSplit } from '@/domain/program'
import type { ScheduleMode } from '@/domain/schedule'
import { IntensityTechnique } from '@/domain/technique'

import type { PlannedWork } from '../plan'

/** An exercise in a seeded plan. */
export interface ExerciseSeed extends PlannedWork {
  name: string
  /** A note that only the trainer sees. */
  note?: string
  /** Approved alternatives. Those given by name have this exercise's prescription. */
  instead?: (string | ExerciseSeed)[]
}

export interface DaySeed {
  name: string
  /** The weekday or the number of sessions a week, by the plan's schedule mode. */
  when: number
  /** A nested list is a superset. */
  exercises: (ExerciseSeed | ExerciseSeed[])[]
}

export interface PlanSeed {
  name: string
  splitId: TrainingSplit
  scheduleModeId: ScheduleMode
  clientFeedbackModeId: ClientFeedbackMode
  days: DaySeed[]
}

type Remarks = Pick<ExerciseSeed, 'note' | 'instead'>

function plainWork(prescription: Partial<PlannedWork['prescription']>): PlannedWork {
  return {
    prescription: { ...emptyPrescription(), ...prescription },
    intensityTechniqueId: IntensityTechnique.None,
    individualSetPrescriptions: [],
  }
}

/** `lift('Жим ногами', '3x10-12', 120)`: sets, repetitions and the rest in seconds. */
export function lift(
  name: string,
  setsAndReps: `${number}x${number}-${number}`,
  restSeconds = 90,
  remarks: Remarks = {},
): ExerciseSeed {
  const [sets = 1, repsMin = 1, repsMax = 1] = setsAndReps.split(/[x-]/).map(Number)
  return { name, ...plainWork({ sets, repsMin, repsMax, restSeconds }), ...remarks }
}

function setRows(
  { prescription }: PlannedWork,
  targetsOf: (setNumber: number) => Partial<IndividualSetPrescription>,
): IndividualSetPrescription[] {
  const { sets, ...targets } = prescription
  return Array.from({ length: sets }, (_, index) => ({
    setNumber: index + 1,
    ...targets,
    intensityTechniqueId: null,
    ...targetsOf(index + 1),
  }))
}

/** Makes the last set a drop set. */
export function withDropSet(exercise: ExerciseSeed): ExerciseSeed {
  const last = exercise.prescription.sets
  const rows = setRows(exercise, (setNumber) =>
    setNumber === last
      ? { intensityTechniqueId: IntensityTechnique.DropSet, restSeconds: null }
      : {},
  )
  return { ...exercise, individualSetPrescriptions: rows }
}

/** Makes the first set a long one, and the others very short ones with little rest. */
export function asMyoReps(exercise: ExerciseSeed): ExerciseSeed {
  const intensityTechniqueId = IntensityTechnique.MyoReps
  const rows = setRows(exercise, (setNumber) =>
    setNumber === 1
      ? { intensityTechniqueId, repsMin: 12, repsMax: 15 }
      : { intensityTechniqueId, repsMin: 3, repsMax: 5, restSeconds: 10 },
  )
  return { ...exercise, intensityTechniqueId, individualSetPrescriptions: rows }
}

export function hold(name: string, sets: number, holdSeconds: number, remarks: Remarks = {}) {
  return { name, ...plainWork({ sets, holdSeconds, restSeconds: 30 }), ...remarks }
}

export function repeat(name: string, sets: number, reps: number, remarks: Remarks = {}) {
  const work = plainWork({ sets, repsMin: reps, repsMax: reps, restSeconds: 30 })
  return { name, ...work, ...remarks }
}

export function cardio(
  name: string,
  minutes: number,
  [targetHrMin, targetHrMax]: [number, number],
  intervals: { count: number; restSeconds: number } = { count: 1, restSeconds: 0 },
): ExerciseSeed {
  const work = plainWork({
    sets: intervals.count,
    durationSeconds: minutes * 60,
    restSeconds: intervals.restSeconds || null,
    targetHrMin,
    targetHrMax,
  })
  return { name, ...work }
}

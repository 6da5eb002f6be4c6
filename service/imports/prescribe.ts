/*
 * Converts the work read from a table into the targets that an exercise type can hold. Strength
 * work whose sets differ also gets a row for each set, besides common targets taken from the first
 * set. `describeRest` must be given the same type, as it words the repetitions, weights, time or
 * distance left out for it.
 */
import { ExerciseType } from '@/domain/exercise'
import { emptyPrescription, type SetTargets } from '@/domain/prescription'
import { formatDistance, formatDuration } from '@/domain/prescriptionFormats'
import { IntensityTechnique } from '@/domain/technique'

import type { PlannedWork } from '../programs/plan'
import type { Work } from './recognition/work'

/**
 * The bounds are inclusive, and a value outside them becomes null instead of the nearest bound: an
 * rpe of 11 is dropped.
 */
const within = (value: number | undefined, lowest: number, highest: number): number | null =>
  value !== undefined && value >= lowest && value <= highest ? value : null

/** A single value applies to all sets. */
const ofSet = <T>(list: readonly T[], at: number): T | undefined => list[at] ?? list[0]

function targetsOfSet({ reps, weights, rpe, rir, restSeconds }: Work, at: number): SetTargets {
  const [min, max] = ofSet(reps, at) ?? []
  // `sets` is taken out because these targets are spread after the table's number in `prescribe`
  // and would overwrite it.
  const { sets: _, ...nothing } = emptyPrescription()
  return {
    ...nothing,
    repsMin: within(min, 1, 1000),
    repsMax: within(max, 1, 1000),
    weight: within(ofSet(weights, at), 0, 1000),
    rpe: within(rpe, 1, 10),
    rir: within(rir, 0, 5),
    restSeconds: within(restSeconds, 0, 3600),
  }
}

function targetsOfType(work: Work, typeId: ExerciseType): SetTargets {
  const { rpe, restSeconds, repsMin, repsMax, ...targets } = targetsOfSet(work, 0)
  const { sets: _, ...nothing } = emptyPrescription()
  const seconds = within(work.seconds, 1, 86_400)
  if (typeId === ExerciseType.Cardio) {
    const distanceMeters = within(work.meters, 1, 1_000_000)
    return { ...nothing, rpe, restSeconds, durationSeconds: seconds, distanceMeters }
  }
  if (typeId === ExerciseType.Mobility) {
    return { ...nothing, restSeconds, repsMin, repsMax, holdSeconds: seconds }
  }
  return { ...targets, rpe, restSeconds, repsMin, repsMax }
}

/** Converts a table's sets into the prescription of an exercise type. */
export function prescribe(work: Work, typeId: ExerciseType): PlannedWork {
  const { sets = 1, reps, weights } = work
  // A single entry applies to all sets, so it takes two to differ. The number of rows follows
  // `sets`, not the lists: 12/10 with three sets gives 12, 10 and again 12.
  const differ = typeId === ExerciseType.Strength && Math.max(reps.length, weights.length) > 1
  return {
    prescription: { sets, ...targetsOfType(work, typeId) },
    intensityTechniqueId: IntensityTechnique.None,
    individualSetPrescriptions: Array.from({ length: differ ? sets : 0 }, (_, at) => ({
      setNumber: at + 1,
      ...targetsOfSet(work, at),
      intensityTechniqueId: null,
    })),
  }
}

/** Values for which the type has no field, as text for the trainer's note. */
export function describeRest(work: Work, typeId: ExerciseType): string[] {
  const { reps, weights, seconds, meters } = work
  const isStrength = typeId === ExerciseType.Strength
  const isCardio = typeId === ExerciseType.Cardio
  // Conditions that fail leave false, 0 or undefined in the list, so the filter keeps strings
  // alone. The Set shortens a range of 10 to 10 to "10".
  return [
    isCardio &&
      reps.length > 0 &&
      `Повторы: ${reps.map((range) => [...new Set(range)].join('–')).join(', ')}`,
    !isStrength && weights.length > 0 && `Вес: ${weights.join(', ')} кг`,
    isStrength && seconds && `Время: ${formatDuration(seconds)}`,
    !isCardio && meters && `Дистанция: ${formatDistance(meters)}`,
  ].filter((text) => typeof text === 'string')
}

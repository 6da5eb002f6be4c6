import { isStrengthType, planSet } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import { readEarlierWeights, techniqueOf } from '@/domain/technique'
import { emptySet, type WorkoutResult, type WorkoutSet } from '@/domain/workout'

import type { EnteredSet } from '../drafts/content'

/** The data from which sets are prefilled. */
export interface PrefillSource {
  entry: ProgramDayEntry
  /** The previous result of the same exercise. */
  previous: WorkoutResult | null
  isDeload: boolean
}

const PLATE = 2.5

/** 80 % for a deload, rounded to 2.5 kg; a weight that would become 0 stays as it is. */
const lighten = (weight: number): number => Math.round((weight * 0.8) / PLATE) * PLATE || weight

/** Whether the trainer changed the targets after the previous result, or at all if there is none. */
export function isPlanUpdated(
  { prescriptionModifiedOnUtc }: ProgramDayEntry,
  previous: WorkoutResult | null,
): boolean {
  const modified = Date.parse(prescriptionModifiedOnUtc ?? '')
  if (Number.isNaN(modified)) return false
  if (!previous) return true
  const { createdOnUtc, recordedDate } = previous
  return (
    modified > Date.parse(createdOnUtc) || modified > Date.parse(`${recordedDate}T23:59:59.999Z`)
  )
}

/** Prefills the next set of the list. */
export function prefillSet(
  { entry, previous, isDeload }: PrefillSource,
  earlier: readonly WorkoutSet[],
): EnteredSet {
  const setNumber = (earlier.at(-1)?.setNumber ?? 0) + 1 // not length + 1: skipped sets leave gaps
  const empty = emptySet(setNumber)
  if (!isStrengthType(entry.exerciseTypeId)) return empty

  const planned = planSet(entry, setNumber)
  const isUpdated = isPlanUpdated(entry, previous)
  const last = isUpdated ? undefined : previous?.sets.find((set) => set.setNumber === setNumber)
  const isLightAlready = !isUpdated && previous?.isDeload
  const known = last?.weight ?? planned.weight ?? 0
  const set = {
    ...empty,
    standsReady: true,
    weight: isDeload && !isLightAlready ? lighten(known) : known,
    reps: last?.reps ?? planned.repsMax ?? planned.repsMin ?? 0,
    rpe: last?.rpe ?? planned.rpe,
    rir: last?.rir ?? planned.rir,
  }
  const technique = planned.intensityTechniqueId
  const weights = readEarlierWeights(
    earlier.map(({ setNumber, weight }) => ({ ...planSet(entry, setNumber), weight })),
    technique,
  )
  return { ...set, ...techniqueOf(technique).follow(weights, set.weight) }
}

export function prefillSets(source: PrefillSource): EnteredSet[] {
  const sets: EnteredSet[] = []
  while (sets.length < source.entry.prescription.sets) sets.push(prefillSet(source, sets))
  return sets
}

/** Copies weights and repetitions of the previous result into the existing sets. */
export function copyPrevious(
  sets: readonly EnteredSet[],
  previous: WorkoutResult,
  isDeload: boolean,
): EnteredSet[] {
  const isLightened = isDeload && !previous.isDeload
  return sets.map((set, index) => {
    const last = previous.sets[index]
    if (!last) return set
    const weight = last.weight ?? 0
    return {
      ...set,
      standsReady: undefined,
      weight: isLightened ? lighten(weight) : weight,
      reps: last.reps ?? 0,
    }
  })
}

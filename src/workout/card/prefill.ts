import { isStrengthType, planSet } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import { readEarlierWeights, techniqueOf } from '@/domain/technique'
import { emptySet, type WorkoutResult, type WorkoutSet } from '@/domain/workout'

import type { EnteredSet } from '../drafts/content'

/** What the sets of an exercise are filled in from before anybody types. */
export interface PrefillSource {
  entry: ProgramDayEntry
  /** The last time with the same exercise. */
  previous: WorkoutResult | null
  isDeload: boolean
}

const PLATE = 2.5

/** A fifth less, in steps that can be loaded; the lightest weights have nothing below them. */
const lighten = (weight: number): number => Math.round((weight * 0.8) / PLATE) * PLATE || weight

/** Whether the trainer has changed the targets since they were last trained. */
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

/** The set that follows those already in the list. */
export function prefillSet(
  { entry, previous, isDeload }: PrefillSource,
  earlier: readonly WorkoutSet[],
): EnteredSet {
  const setNumber = (earlier.at(-1)?.setNumber ?? 0) + 1 // a set that was not done has left a gap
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

/** Weights and repetitions of the last time in the sets that are there. */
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

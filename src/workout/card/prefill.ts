import { isStrengthType, planSet, planSets } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import { readEarlierWeights, techniqueOf } from '@/domain/technique'
import { emptySet, type WorkoutResult, type WorkoutSet } from '@/domain/workout'

import { isUntouched, type EnteredSet } from '../drafts/enteredSet'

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

/**
 * Whether the previous result comes from another entry of the same exercise, and its sets stand in the
 * fields as they were done, since the plan names no weight that would go with its repetitions.
 */
const isTakenWhole = (entry: ProgramDayEntry, previous: WorkoutResult): boolean =>
  previous.exerciseEntryId !== entry.id &&
  isStrengthType(entry.exerciseTypeId) &&
  planSets(entry).every(({ weight }) => weight === null)

/** Whether the trainer changed the targets after the previous result, or at all if there is none. */
export function isPlanUpdated(entry: ProgramDayEntry, previous: WorkoutResult | null): boolean {
  const modified = Date.parse(entry.prescriptionModifiedOnUtc ?? '')
  if (Number.isNaN(modified)) return false
  if (!previous) return true
  if (isTakenWhole(entry, previous)) return false
  const { createdOnUtc, recordedDate } = previous
  return (
    modified > Date.parse(createdOnUtc) || modified > Date.parse(`${recordedDate}T23:59:59.999Z`)
  )
}

type Figures = Pick<WorkoutSet, 'weight' | 'reps' | 'rpe' | 'rir'>

/** Each figure of the first source that has it. */
const fillUp = (first: Figures, second: Figures): Figures => ({
  weight: first.weight ?? second.weight,
  reps: first.reps ?? second.reps,
  rpe: first.rpe ?? second.rpe,
  rir: first.rir ?? second.rir,
})

/** What to expect of a set by its plan and the previous result. */
function foresee(
  { entry, previous, isDeload }: PrefillSource,
  setNumber: number,
  before = 0,
): Figures {
  const lower = (weight: number | null) => (isDeload && weight ? lighten(weight) : weight)
  const { weight, repsMax, repsMin, rpe, rir } = planSet(entry, setNumber)
  const plan = { weight: lower(weight), reps: repsMax ?? repsMin, rpe, rir }
  const done = previous?.sets.find((set) => set.setNumber === setNumber)
  const isOfOtherDay = previous?.exerciseEntryId !== entry.id
  if (!previous || !done || (isOfOtherDay && weight !== null)) {
    return { ...plan, weight: plan.weight ?? before }
  }
  const last = previous.isDeload ? done : { ...done, weight: lower(done.weight) }
  const isTooLight = previous.isDeload && !isDeload
  return isTooLight || isPlanUpdated(entry, previous)
    ? fillUp(plan, { ...last, rpe: null, rir: null })
    : fillUp(last, plan)
}

/** Prefills the next set of the list. */
export function prefillSet(source: PrefillSource, earlier: readonly WorkoutSet[]): EnteredSet {
  const { entry } = source
  const before = earlier.at(-1)
  const setNumber = (before?.setNumber ?? 0) + 1 // not length + 1: skipped sets leave gaps
  const empty = emptySet(setNumber)
  if (!isStrengthType(entry.exerciseTypeId)) return empty

  const figures = foresee(source, setNumber, before?.weight ?? 0)
  const weight = figures.weight ?? 0
  const set = { ...empty, ...figures, standsReady: true, weight, reps: figures.reps ?? 0 }
  const technique = planSet(entry, setNumber).intensityTechniqueId
  const weights = readEarlierWeights(
    earlier.map(({ setNumber, weight }) => ({ ...planSet(entry, setNumber), weight })),
    technique,
  )
  return { ...set, ...techniqueOf(technique).follow(weights, set.weight) }
}

/** Prefills anew what nobody has touched yet, for when the plan or the previous result has changed. */
export const renewSets = (
  source: PrefillSource,
  sets: readonly EnteredSet[],
): readonly EnteredSet[] =>
  sets.reduce<readonly EnteredSet[]>(
    (done, set) => [...done, isUntouched(set) ? { ...prefillSet(source, done), id: set.id } : set],
    [],
  )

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
      typed: undefined,
      weight: isLightened ? lighten(weight) : weight,
      reps: last.reps ?? 0,
    }
  })
}

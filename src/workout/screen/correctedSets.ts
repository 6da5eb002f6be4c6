import { isSetRecorded } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import type { WorkoutSet } from '@/domain/workout'

import { hasFigures } from '../drafts/enteredSet'
import { isSetDone, listDoneSets } from './plannedSets'

/** The sets to store of a correction; null if people have emptied all of them. */
export function listCorrectedSets(
  entry: ProgramDayEntry,
  /** The sets recorded before, if they were of the same type. */
  recorded: readonly WorkoutSet[],
  shown: readonly WorkoutSet[],
): readonly WorkoutSet[] | null {
  if (recorded.length === 0) return listDoneSets(entry, shown)
  // Of a farmer's walk only the weights are known: sets without a result are dropped beside others only.
  const left = recorded.some(isSetRecorded) ? shown.filter((set) => isSetDone(entry, set)) : shown
  return recorded.some(hasFigures) && !left.some(hasFigures) ? null : left
}

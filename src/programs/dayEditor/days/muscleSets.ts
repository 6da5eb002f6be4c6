import type { MuscleGroupReference } from '@/domain/exercise'
import type { ProgramDayEntry } from '@/domain/program'

export interface MuscleSets extends MuscleGroupReference {
  sets: number
}

/** A day's sets by muscle group, in the order of first appearance. */
export function countMuscleSets(entries: readonly ProgramDayEntry[]): MuscleSets[] {
  const groups = new Map<string, MuscleSets>()
  for (const { muscleGroups, prescription } of entries) {
    for (const group of muscleGroups) {
      const sets = (groups.get(group.name)?.sets ?? 0) + prescription.sets
      groups.set(group.name, { ...group, sets })
    }
  }
  return [...groups.values()]
}

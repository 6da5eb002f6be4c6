import type { SetTargets } from '@/domain/prescription'

import type { PlannedDay, PlannedWork } from './plan'

/** Maps an original's id to that of its copy. Must return the same result for repeated calls. */
export type NewIds = (originalId: string) => string

export function makeNewIds(createId: () => string): NewIds {
  const ids = new Map<string, string>()
  return (originalId) => {
    const id = ids.get(originalId) ?? createId()
    ids.set(originalId, id)
    return id
  }
}

/** A full copy: loads, notes, supersets and alternatives stay. */
export function copyDay(day: PlannedDay, newIds: NewIds): PlannedDay {
  return {
    ...day,
    id: newIds(day.id),
    exercises: day.exercises.map((exercise) => ({
      ...exercise,
      id: newIds(exercise.id),
      exerciseGroupId: exercise.exerciseGroupId && newIds(exercise.exerciseGroupId),
      prescriptionModifiedOnUtc: null,
      plannedFrom: undefined,
      alternatives: exercise.alternatives.map((alternative) => ({
        ...alternative,
        id: newIds(alternative.id),
      })),
    })),
  }
}

function withoutTargetsOfLoad<T extends SetTargets>(targets: T): T {
  return { ...targets, weight: null, rpe: null, rir: null }
}

function withoutLoad<T extends PlannedWork>(work: T): T {
  return {
    ...work,
    prescription: withoutTargetsOfLoad(work.prescription),
    individualSetPrescriptions: work.individualSetPrescriptions.map(withoutTargetsOfLoad),
  }
}

/** A copy for another client, without weights and notes. */
export function copyStructure(day: PlannedDay, newIds: NewIds): PlannedDay {
  const copy = copyDay(day, newIds)
  return {
    ...copy,
    exercises: copy.exercises.map((exercise) => ({
      ...withoutLoad(exercise),
      note: null,
      alternatives: exercise.alternatives.map((alternative) => ({
        ...alternative,
        ownWork: alternative.ownWork && withoutLoad(alternative.ownWork),
      })),
    })),
  }
}

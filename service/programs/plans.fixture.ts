import { emptyPrescription } from '@/domain/prescription'
import { arrange } from '@/domain/supersets'

import { planExercise, type PlannedDay, type PlannedExercise } from './plan'

/** "A B1 C1" are three exercises, the last two a superset. Each is its own exercise in the library. */
export function exercisesOf(text: string): PlannedExercise[] {
  const exercises = text.split(' ').map((word) => {
    const [id = '', group] = word
    const prescription = { ...emptyPrescription(), sets: 3, weight: 60, rpe: 8, rir: 2 }
    const planned = planExercise(id, id, {
      intensityTechniqueId: 0,
      individualSetPrescriptions: [],
      prescription,
    })
    return { ...planned, exerciseGroupId: group ?? null }
  })
  return arrange(exercises)
}

export function dayOf(id: string, text: string, changes: Partial<PlannedDay> = {}): PlannedDay {
  const exercises = text ? exercisesOf(text) : []
  return { id, name: id, order: 1, dayOfWeek: 1, timesPerWeek: null, exercises, ...changes }
}

import { renumberOrder } from './order'

interface Member {
  id: string
  order: number
  exerciseGroupId: string | null
}

/**
 * Restores the rules of a day after a change: members of a superset stand together at the place of the
 * first one, a single member is no superset, and `order` counts from 1.
 */
export function arrange<Exercise extends Member>(exercises: readonly Exercise[]): Exercise[] {
  const blocks = new Map<string, Exercise[]>()
  for (const exercise of exercises) {
    const key = exercise.exerciseGroupId ?? exercise.id
    blocks.set(key, [...(blocks.get(key) ?? []), exercise])
  }
  return renumberOrder(
    [...blocks.values()].flatMap((block) => {
      const isBroken = block.length === 1 && block[0]?.exerciseGroupId !== null
      return isBroken ? block.map((alone) => ({ ...alone, exerciseGroupId: null })) : block
    }),
  )
}

/** Joins exercises to one superset; supersets that they belong to come along whole. */
export function joinSuperset<Exercise extends Member>(
  exercises: readonly Exercise[],
  exerciseIds: readonly string[],
  groupId: string,
): Exercise[] {
  const chosen = exercises.filter((exercise) => exerciseIds.includes(exercise.id))
  const joinedGroups = new Set(chosen.flatMap((exercise) => exercise.exerciseGroupId ?? []))
  return arrange(
    exercises.map((exercise) =>
      chosen.includes(exercise) || joinedGroups.has(exercise.exerciseGroupId ?? '')
        ? { ...exercise, exerciseGroupId: groupId }
        : exercise,
    ),
  )
}

export function dissolveSuperset<Exercise extends Member>(
  exercises: readonly Exercise[],
  groupId: string,
): Exercise[] {
  return exercises.map((exercise) =>
    exercise.exerciseGroupId === groupId ? { ...exercise, exerciseGroupId: null } : exercise,
  )
}

export function leaveSuperset<Exercise extends Member>(
  exercises: readonly Exercise[],
  exerciseId: string,
): Exercise[] {
  return arrange(
    exercises.map((exercise) =>
      exercise.id === exerciseId ? { ...exercise, exerciseGroupId: null } : exercise,
    ),
  )
}

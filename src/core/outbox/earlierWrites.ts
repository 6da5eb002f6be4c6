import type { LocalDate } from '../dates'
import { isRecord } from '../isRecord'
import { isWorkoutResultPath } from '../workoutPaths'
import { enrichOutboxBody } from './sender'
import { updateOpIfRevision } from './store'
import type { OutboxOp, OutboxOwner } from './types'

/** What people recorded for a trainer whom they have left: it waits here for that trainer's return. */
export interface EarlierWrites {
  workoutCount: number
  /** Of the workouts, in their order. */
  dates: LocalDate[]
  /** Everything but workouts. */
  otherCount: number
  opIds: string[]
}

/** Every exercise is a write of its own, but people remember workouts. */
function findWorkout(op: OutboxOp): { id: string; date: LocalDate } | null {
  const body = enrichOutboxBody(op)
  if (!isWorkoutResultPath(op.path) || !isRecord(body)) return null
  const { trainingDayId, recordedDate: date } = body
  return typeof date === 'string' ? { id: `${trainingDayId}|${date}`, date } : null
}

/** Null when there is nothing that the person does not know of. */
export function findEarlierWrites(
  ops: readonly OutboxOp[],
  { identityId, authorizationScopeId }: OutboxOwner,
): EarlierWrites | null {
  const earlier = ops.filter(
    (op) =>
      op.identityId === identityId &&
      op.authorizationScopeId !== authorizationScopeId &&
      !op.isKnownToWait,
  )
  if (earlier.length === 0) return null
  const workouts = earlier.map(findWorkout).filter((workout) => workout !== null)
  return {
    workoutCount: new Set(workouts.map(({ id }) => id)).size,
    dates: [...new Set(workouts.map(({ date }) => date))].sort(),
    otherCount: earlier.length - workouts.length,
    opIds: earlier.map(({ opId }) => opId),
  }
}

/** Once told, it is not told again. */
export async function acknowledgeEarlierWrites({ opIds }: EarlierWrites): Promise<void> {
  await Promise.all(
    opIds.map((opId) =>
      updateOpIfRevision(opId, undefined, (op) => ({ ...op, isKnownToWait: true })),
    ),
  )
}

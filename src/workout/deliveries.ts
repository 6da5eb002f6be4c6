import type { QueryClient } from '@tanstack/vue-query'

import { getIdentitySignal } from '@/core/identityChange'
import type { Delivery } from '@/core/outbox'
import { readStoredAnswer } from '@/core/queryPersistence'
import { findWorkoutScope } from '@/core/workoutPaths'

import { readBody, readMark } from './results/queuedWrite'
import type { QueueMark, ShownResult } from './results/shownResult'
import { withWrite } from './results/withQueued'
import { clientScope, trainerScope } from './scope'

type Results = readonly ShownResult[]

/**
 * A write has left the queue, but the list in which its result belongs is read only later, or not at
 * all when the connection is lost again. Until then the result stands in the list that is kept; it is
 * invalidated, and stored, with all that the outbox has made stale.
 */
export async function keepDelivered(
  queryClient: QueryClient,
  { op, serverId }: Delivery,
  isFromHere: boolean,
): Promise<void> {
  const identity = getIdentitySignal()
  const scope = [clientScope, trainerScope].find(({ name }) => name === findWorkoutScope(op.path))
  const { programId, trainingDayId } = readBody(op)
  if (!scope || !programId || !trainingDayId) return
  const queryKey = scope.keys.dayResults(programId, trainingDayId)
  const isHeld = queryClient.getQueryCache().find({ queryKey }) !== undefined
  const isBeingRead = queryClient.isFetching({ queryKey }) > 0 // perhaps as it was before the write
  await queryClient.cancelQueries({ queryKey })
  // For a list that is not open, one tab is enough.
  const kept = isHeld || !isFromHere ? undefined : await readStoredAnswer<Results>(queryKey)
  if (!isHeld && !kept) return
  if (identity.aborted) return
  const mark: QueueMark = { ...readMark(op), state: 'delivered' }
  queryClient.setQueryData<Results>(queryKey, (results = kept ?? []) =>
    withWrite(results, op, mark, serverId || undefined),
  )
  if (isBeingRead) await queryClient.invalidateQueries({ queryKey })
}

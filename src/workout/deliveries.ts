import type { QueryClient } from '@tanstack/vue-query'

import { getIdentitySignal } from '@/core/identityChange'
import type { Delivery } from '@/core/outbox'
import { findStoredAnswer, persistQueryByKey } from '@/core/queryPersistence'
import { findWorkoutScope } from '@/core/workoutPaths'

import { readBody, readMark } from './results/queuedWrite'
import type { QueueMark, ShownResult } from './results/shownResult'
import { withWrite } from './results/withQueued'
import { clientScope, trainerScope } from './scope'

type Results = readonly ShownResult[]

/** A list that was read then is read again by whoever opens it. */
const LONG_AGO = 60_000

/**
 * A write has left the queue, but the list in which its result belongs is read only later, or not at
 * all when the connection is lost again. Until then the result stands in the list that is kept.
 */
export async function keepDelivered(
  queryClient: QueryClient,
  { op, serverId }: Delivery,
): Promise<void> {
  const identity = getIdentitySignal()
  const scope = [clientScope, trainerScope].find(({ name }) => name === findWorkoutScope(op.path))
  const { programId, trainingDayId } = readBody(op)
  if (!scope || !programId || !trainingDayId) return
  const queryKey = scope.keys.dayResults(programId, trainingDayId)
  const isBeingRead = queryClient.isFetching({ queryKey }) > 0 // perhaps as it was before the write
  await queryClient.cancelQueries({ queryKey })
  const isRead = queryClient.getQueryData(queryKey) !== undefined
  const kept = isRead ? null : await findStoredAnswer<Results>(queryKey)
  if (identity.aborted) return
  const mark: QueueMark = { ...readMark(op), state: 'delivered' }
  queryClient.setQueryData<Results>(
    queryKey,
    (results = kept?.data ?? []) => withWrite(results, op, mark, serverId || undefined),
    { updatedAt: Date.now() - LONG_AGO },
  )
  await persistQueryByKey(queryKey, queryClient)
  if (isBeingRead) await queryClient.invalidateQueries({ queryKey })
}

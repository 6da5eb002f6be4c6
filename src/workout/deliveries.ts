import type { QueryClient } from '@tanstack/vue-query'

import { formatLocalDate } from '@/core/dates'
import { getIdentitySignal } from '@/core/identityChange'
import { queryKeys } from '@/core/queryKeys'
import { readStoredAnswer } from '@/core/queryPersistence'
import { findWorkoutScope } from '@/core/workoutPaths'
import type { WorkoutLaunch } from '@/domain/workoutLaunch'

import { withRecorded } from './launch/launchedDays'
import { readBody, readMark, type ResultWrite } from './results/queuedWrite'
import type { QueueMark, ShownResult } from './results/shownResult'
import { withWrite } from './results/withQueued'
import { clientScope, trainerScope } from './scope'

type Results = readonly ShownResult[]

type Change = (results: Results) => Results

/** The launch of workouts is as old as before, but for this. */
function keepInLaunch(queryClient: QueryClient, op: ResultWrite, change: Change): void {
  const queryKey = queryKeys.workoutLaunch.data()
  const updatedAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt
  const today = formatLocalDate(new Date())
  queryClient.setQueryData<WorkoutLaunch>(
    queryKey,
    (launch) => launch && withRecorded(launch, op, today, change),
    { updatedAt },
  )
}

/**
 * A write has reached the service, but the list in which its result belongs is read only later, or not at
 * all when the connection is lost again. Until then the result stands in the list that is kept; it is
 * invalidated, and stored, with all that the outbox has made stale.
 */
export async function keepDelivered(
  queryClient: QueryClient,
  { op, serverId }: { op: ResultWrite; serverId: string },
  isFromHere: boolean,
): Promise<void> {
  const mark: QueueMark = { ...readMark(op), state: 'delivered' }
  const change: Change = (results) => withWrite(results, op, mark, serverId || undefined)
  const identity = getIdentitySignal()
  const scope = [clientScope, trainerScope].find(({ name }) => name === findWorkoutScope(op.path))
  const { programId, trainingDayId } = readBody(op)
  if (!scope || !programId || !trainingDayId) return
  if (scope === trainerScope) keepInLaunch(queryClient, op, change)
  const queryKey = scope.keys.dayResults(programId, trainingDayId)
  const isHeld = queryClient.getQueryCache().find({ queryKey }) !== undefined
  const isBeingRead = queryClient.isFetching({ queryKey }) > 0 // perhaps as it was before the write
  await queryClient.cancelQueries({ queryKey })
  // For a list that is not open, one tab is enough.
  const kept = isHeld || !isFromHere ? undefined : await readStoredAnswer<Results>(queryKey)
  if (!isHeld && !kept) return
  if (identity.aborted) return
  queryClient.setQueryData<Results>(queryKey, (results = kept ?? []) => change(results))
  if (isBeingRead) await queryClient.invalidateQueries({ queryKey })
}

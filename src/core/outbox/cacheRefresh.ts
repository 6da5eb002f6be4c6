import { partialMatchKey, type QueryClient, type QueryKey } from '@tanstack/vue-query'

import { isRecord } from '../isRecord'
import { queryKeys } from '../queryKeys'
import { invalidateStored } from '../queryPersistence'
import { findWorkoutScope, type WorkoutScopeName } from '../workoutPaths'
import { draftIdOfOp } from './drain'
import { type OutboxOp } from './types'

interface RecordedDay {
  scope: WorkoutScopeName
  programId: string
  trainingDayId: string
}

const { clientDrafts, clients, dashboard, effectivePreviousResults, food } = queryKeys
const { my, programs, selfTraining, workoutLaunch, workouts } = queryKeys

const KEYS: Record<WorkoutScopeName, (programId: string, dayId: string) => QueryKey[]> = {
  client: (programId, dayId) => [
    my.workoutResults(programId, dayId),
    my.daySummaryPrefix(programId, dayId),
    my.dayDates(programId, dayId),
    my.programDaysStatus(programId),
    my.dashboard(),
    my.program(),
    my.strengthExercises(),
    ['my', 'strength'],
    food.diary.all(),
  ],
  self: (programId, dayId) => [
    selfTraining.dayResults(programId, dayId),
    selfTraining.daySummaryPrefix(programId, dayId),
    selfTraining.program(),
    selfTraining.history(),
    selfTraining.programDetail(programId),
    selfTraining.strengthExercises(),
    ['self-training', 'strength'],
    food.self.all(),
  ],
  trainer: (programId, dayId) => [
    workouts.results(programId, dayId),
    workouts.daySummaryPrefix(programId, dayId),
    workouts.dayDates(programId, dayId),
    workouts.all(),
    workoutLaunch.data(),
    programs.assignedDetail(programId),
    dashboard.all(),
    ['progress', 'strength'],
    ['food-diary', 'week-adherence'],
    ['food-diary', 'summary'],
    food.trainer.all(),
  ],
}

/** In one go, so that a query which several keys reach is fetched once. */
function invalidate(queryClient: QueryClient, keys: readonly QueryKey[]): void {
  void queryClient.invalidateQueries({
    predicate: ({ queryKey }) => keys.some((key) => partialMatchKey(queryKey, key)),
  })
}

/** Everything that shows or counts the results of a training day. */
const listWorkoutKeys = ({ scope, programId, trainingDayId }: RecordedDay): QueryKey[] => [
  effectivePreviousResults.program(programId),
  ...KEYS[scope](programId, trainingDayId),
]

function listKeysAfterSync(op: OutboxOp): QueryKey[] {
  if (op.path.startsWith('client-drafts')) {
    const draftId = draftIdOfOp(op)
    const detail = draftId ? [clientDrafts.detail(draftId)] : []
    return [clientDrafts.all(), ...detail, clients.all()]
  }
  const scope = findWorkoutScope(op.path)
  if (!scope || !isRecord(op.body)) return []
  const { programId, trainingDayId } = op.body
  if (typeof programId !== 'string' || typeof trainingDayId !== 'string') return []
  return listWorkoutKeys({ scope, programId, trainingDayId })
}

const REFRESH_DELAY = 500
const CHANNEL = 'palvano-outbox-synced'

/** What has reached the server without the queue makes the same answers old, in every tab. */
export function refreshWorkouts(queryClient: QueryClient, day: RecordedDay): void {
  const keys = listWorkoutKeys(day)
  const tabs = new BroadcastChannel(CHANNEL)
  // eslint-disable-next-line unicorn/require-post-message-target-origin -- a channel has none
  tabs.postMessage(keys)
  tabs.close()
  void invalidateStored(queryClient, keys)
}

/**
 * What the server has taken makes old what was read before. A whole workout arrives within a moment,
 * so its screens are read again once at the end of a pass; a long one does not keep them waiting.
 */
export class CacheRefresh {
  readonly #keys = new Map<string, QueryKey>()
  /** One tab sends for all of them. */
  readonly #otherTabs = new BroadcastChannel(CHANNEL)
  #timer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly queryClient: QueryClient) {
    this.#otherTabs.addEventListener('message', ({ data }: MessageEvent<QueryKey[]>) =>
      invalidate(queryClient, data),
    )
  }

  invalidateAfterSync(op: OutboxOp): void {
    for (const key of listKeysAfterSync(op)) this.#keys.set(JSON.stringify(key), key)
    this.#timer ??= setTimeout(() => this.flush(), REFRESH_DELAY)
  }

  flush(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
    if (this.#keys.size === 0) return
    const keys = [...this.#keys.values()]
    this.#keys.clear()
    invalidate(this.queryClient, keys)
    void invalidateStored(this.queryClient, keys)
    // eslint-disable-next-line unicorn/require-post-message-target-origin -- a channel has none
    this.#otherTabs.postMessage(keys)
  }
}

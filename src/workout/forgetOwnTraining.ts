import type { QueryClient, QueryKey } from '@tanstack/vue-query'

import { forgetAnswers } from '@/core/forgetAnswers'
import { dropWrites, getOpsForScope } from '@/core/outbox'
import { queryKeys } from '@/core/queryKeys'
import { forgetFiles } from '@/core/uploads/keptFiles'

import {
  isDraftKey,
  listDrafts,
  readExercisePlace,
  removeDraft,
  toDraftKey,
} from './drafts/storage'
import { findWorkoutScope } from './paths'
import { useResultWrites } from './results/resultWrites'
import { selfScope } from './scope'

const [OWN_TRAINING] = queryKeys.selfTraining.all()

const isOwn = (queryKey: QueryKey): boolean =>
  queryKey[0] === OWN_TRAINING || queryKey.includes(selfScope.name)

const isOwnWrite = ({ path }: { path: string }): boolean =>
  findWorkoutScope(path) === selfScope.name

/** Removes what the service has told about a trainer's own workouts, and what it was told of them. */
export async function forgetOwnAnswers(queryClient: QueryClient): Promise<void> {
  await useResultWrites().forgetDelivered(isOwnWrite)
  await forgetAnswers(queryClient, isOwn)
}

/** Removes a trainer's own workouts from this device: cached results, queued writes and drafts. */
export async function forgetOwnTraining(queryClient: QueryClient, scope: string): Promise<void> {
  for (const { place } of listDrafts(scope)) {
    if (place.mode === selfScope.name) removeDraft(toDraftKey(scope, place))
  }
  await forgetFiles(
    ({ place }) => isDraftKey(scope, place) && readExercisePlace(place)?.mode === selfScope.name,
  )
  const waiting = await getOpsForScope(scope)
  const own = waiting.filter(isOwnWrite)
  await dropWrites(
    scope,
    own.map(({ dedupeKey }) => dedupeKey),
  )
  await forgetOwnAnswers(queryClient)
}

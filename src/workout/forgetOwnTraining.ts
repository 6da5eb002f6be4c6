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
import { selfScope } from './scope'

const [OWN_TRAINING] = queryKeys.selfTraining.all()

const isOwn = (queryKey: QueryKey): boolean =>
  queryKey[0] === OWN_TRAINING || queryKey.includes(selfScope.name)

/** Removes what the service has told about a trainer's own workouts. */
export const forgetOwnAnswers = (queryClient: QueryClient): Promise<void> =>
  forgetAnswers(queryClient, isOwn)

/** Removes a trainer's own workouts from this device: cached results, queued writes and drafts. */
export async function forgetOwnTraining(queryClient: QueryClient, scope: string): Promise<void> {
  for (const { place } of listDrafts(scope)) {
    if (place.mode === selfScope.name) removeDraft(toDraftKey(scope, place))
  }
  await forgetFiles(
    ({ place }) => isDraftKey(scope, place) && readExercisePlace(place)?.mode === selfScope.name,
  )
  const waiting = await getOpsForScope(scope)
  const own = waiting.filter(({ path }) => findWorkoutScope(path) === selfScope.name)
  await dropWrites(
    scope,
    own.map(({ dedupeKey }) => dedupeKey),
  )
  await forgetOwnAnswers(queryClient)
}

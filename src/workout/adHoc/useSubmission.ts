import { useQuery } from '@tanstack/vue-query'
import { computed } from 'vue'

import { getRetryDelay } from '@/core/connectivity'
import { ApiError } from '@/core/errors'
import { isRequestIdentityChangedError } from '@/core/identityChange'
import { runUnlessHeld } from '@/core/tabLock'
import { runAsUnsafeWork } from '@/core/unsafeWork'
import type { NewWorkoutResult, SubstitutionSelection } from '@/domain/workout'

import type { AdHocSubstitutionOperation } from '../drafts/operations'
import type { WorkoutDraft } from '../drafts/useWorkoutDraft'
import { adHocApi, isRetryableWorkoutError } from './api'
import type { Finding } from './findings'
import { findRefusal } from './refusals'
import { toContent } from './request'
import { useOutcome, type Surroundings } from './useOutcome'

const isConflict = (error: unknown): boolean =>
  error instanceof ApiError && error.isConflict && !findRefusal(error)

/** Locks an exercise across tabs, so that only one of them submits it at a time. */
const alone = <Result>(entryId: string, work: () => Promise<Result>) =>
  runUnlessHeld(`palvano-ad-hoc ${entryId}`, work)

/** A retry with the same content keeps the operation's id; changed content gets a new one. */
function prepare(
  result: NewWorkoutResult,
  pick: SubstitutionSelection,
  earlier: AdHocSubstitutionOperation | undefined,
): AdHocSubstitutionOperation {
  const submittedAt = new Date().toISOString()
  const content = toContent(result, pick)
  const requestFingerprint = JSON.stringify(content)
  const request =
    earlier?.requestFingerprint === requestFingerprint
      ? earlier.request
      : { ...content, operationId: crypto.randomUUID(), clientCapturedAtUtc: submittedAt }
  const { operationId, exerciseEntryId } = request
  const state = 'submitting'
  return { operationId, exerciseEntryId, state, submittedAt, requestFingerprint, request }
}

/**
 * Records a client's picks from the library exactly once. Each request is stored on the device before it
 * is sent; after a lost answer the service is asked for the outcome before anything is sent again.
 */
export function useSubmission(
  draft: Pick<WorkoutDraft, 'operations' | 'flush'>,
  surroundings: Omit<Surroundings, 'operations'>,
  /** Called when the outcome of an earlier submission becomes known. */
  onFound: (finding: Finding) => void,
) {
  const { operations } = draft
  const outcome = useOutcome({ ...surroundings, operations })

  function findOpen(entryId: string): AdHocSubstitutionOperation | undefined {
    const operation = operations.open.value[entryId]
    return operation?.state === 'ready' ? undefined : operation
  }

  const openIds = computed(() => Object.keys(operations.open.value).filter(findOpen))
  useQuery({
    queryKey: computed(() => ['ad-hoc-operations', ...openIds.value]),
    async queryFn() {
      for (const entryId of openIds.value) {
        // eslint-disable-next-line no-await-in-loop -- one exercise at a time
        await alone(entryId, async () => {
          const operation = findOpen(entryId)
          if (operation) onFound(await outcome.afterSilence(operation))
        })
      }
      return null
    },
    enabled: () => openIds.value.length > 0,
    staleTime: 0,
    gcTime: 0,
    refetchInterval: ({ state }) => getRetryDelay(state.dataUpdateCount),
  })

  async function send(operation: AdHocSubstitutionOperation): Promise<Finding> {
    try {
      return await outcome.afterAnswer(
        operation,
        await adHocApi.postAdHocSubstitution(operation.request),
      )
    } catch (error) {
      if (isRequestIdentityChangedError(error)) throw error
      if (isRetryableWorkoutError(error)) return outcome.afterSilence(operation)
      if (isConflict(error)) return outcome.afterConflict(operation)
      operations.retire(operation.exerciseEntryId)
      throw error
    }
  }

  /** Throws the service's error when it refuses the pick. */
  return async (result: NewWorkoutResult, pick: SubstitutionSelection): Promise<Finding> => {
    const { exerciseEntryId } = result
    const finding = await alone(exerciseEntryId, async (): Promise<Finding> => {
      if (findOpen(exerciseEntryId)) return 'earlierOpen'
      const earlier = operations.open.value[exerciseEntryId]
      const operation = prepare(result, pick, earlier)
      if (operation.operationId !== earlier?.operationId) operations.retire(exerciseEntryId)
      if (draft.flush() && operations.keep(operation)) return runAsUnsafeWork(() => send(operation))
      operations.retire(exerciseEntryId)
      return 'notKept'
    })
    return finding ?? 'beingSent'
  }
}

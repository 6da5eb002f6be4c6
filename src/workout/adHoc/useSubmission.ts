import { useQuery } from '@tanstack/vue-query'
import { computed } from 'vue'

import { getRetryDelay } from '@/core/connectivity'
import { ApiError } from '@/core/errors'
import { isRequestIdentityChangedError } from '@/core/identityChange'
import { runUnlessHeld } from '@/core/tabLock'
import { runAsUnsafeWork } from '@/core/unsafeWork'
import type {
  AdHocOperationStatus,
  NewWorkoutResult,
  SubstitutionSelection,
} from '@/domain/workout'

import type { AdHocOperation } from '../drafts/operations'
import type { WorkoutDraft } from '../drafts/useWorkoutDraft'
import { adHocApi, isAnswerLost } from './api'
import type { Finding } from './findings'
import { findRefusal } from './refusals'
import { isOfSameExercise, isResultOf, toContent } from './request'
import type { StoredResults } from './useStoredResults'

/** So short a time after it was sent, the service may still be at it. */
const RECENT = 3000
const PATIENCE = 800

async function askPatiently(operation: AdHocOperation): Promise<AdHocOperationStatus | null> {
  const status = await adHocApi.getOperation(operation.operationId)
  if (status || Date.now() - Date.parse(operation.submittedAt) >= RECENT) return status
  await new Promise((resolve) => setTimeout(resolve, PATIENCE))
  return adHocApi.getOperation(operation.operationId)
}

interface Surroundings {
  draft: Pick<WorkoutDraft, 'operations' | 'flush'>
  stored: StoredResults
  /** What was entered of an exercise has its result. */
  letGo: (entryId: string) => Promise<void>
  /** Hears of what came to light after the submission had ended. */
  onFound: (finding: Finding) => void
}

/**
 * Records free substitutions, each of them once. Every request is on the device before it leaves, and
 * until it is known what became of it, the service is asked for that and nothing is sent again.
 */
export function useSubmission({ draft, stored, letGo, onFound }: Surroundings) {
  const { operations } = draft

  /** What the service has of the exercise decides. */
  async function conclude(
    operation: AdHocOperation,
    status: AdHocOperationStatus | null,
  ): Promise<Finding> {
    const { request, exerciseEntryId } = operation
    const results = await stored.read()
    const result = results.find((result) => isOfSameExercise(result, request))
    const isApplied = status?.state === 'Applied'
    if (!result && isApplied) {
      operations.keep({ ...operation, state: 'unknown' })
      return 'notLoaded'
    }
    if (!result && status?.state !== 'Deleted') {
      return operations.keep({ ...operation, state: 'ready' }) ? 'absent' : 'unclear'
    }
    await letGo(exerciseEntryId)
    stored.refresh()
    if (!result) return 'removed'
    if (isResultOf(result, request)) return 'applied'
    return isApplied ? 'changed' : 'recordedElsewhere'
  }

  /** Where the service can't be asked, the outcome stays open. */
  async function clearUp(
    operation: AdHocOperation,
    ask: (operation: AdHocOperation) => Promise<AdHocOperationStatus | null>,
    otherwise: Finding,
  ): Promise<Finding> {
    try {
      return await conclude(operation, await ask(operation))
    } catch (error) {
      if (isRequestIdentityChangedError(error)) throw error
      operations.keep({ ...operation, state: 'unknown' })
      return otherwise
    }
  }

  function askForOutcome(operation: AdHocOperation): Promise<Finding> {
    operations.keep({ ...operation, state: 'unknown' })
    return clearUp(operation, askPatiently, 'unclear')
  }

  async function send(operation: AdHocOperation): Promise<Finding> {
    try {
      const workoutResultId = await adHocApi.submit(operation.request)
      const applied = { state: 'Applied', workoutResultId }
      return await clearUp(operation, () => Promise.resolve(applied), 'notLoaded')
    } catch (error) {
      if (isRequestIdentityChangedError(error)) throw error
      if (isAnswerLost(error)) return askForOutcome(operation)
      const isConflict = error instanceof ApiError && error.isConflict && !findRefusal(error)
      const finding =
        isConflict && (await clearUp(operation, () => Promise.resolve(null), 'conflictUnclear'))
      if (finding === 'conflictUnclear') return finding
      operations.retire(operation.exerciseEntryId)
      if (isConflict) return 'conflict'
      throw error
    }
  }

  /** What the service has no trace of goes again as it was, if nothing was changed since. */
  function prepare(result: NewWorkoutResult, pick: SubstitutionSelection): AdHocOperation {
    const { exerciseEntryId } = result
    const submittedAt = new Date().toISOString()
    const content = toContent(result, pick)
    const requestFingerprint = JSON.stringify(content)
    const earlier = operations.open.value[exerciseEntryId]
    const request =
      earlier?.requestFingerprint === requestFingerprint
        ? earlier.request
        : { ...content, operationId: crypto.randomUUID(), clientCapturedAtUtc: submittedAt }
    const { operationId } = request
    if (operationId !== earlier?.operationId) operations.retire(exerciseEntryId)
    return {
      operationId,
      exerciseEntryId,
      state: 'submitting',
      submittedAt,
      requestFingerprint,
      request,
    }
  }

  const findOpen = (entryId: string): AdHocOperation | undefined => {
    const operation = operations.open.value[entryId]
    return operation?.state === 'ready' ? undefined : operation
  }

  /** One exercise is dealt with in one place at a time, whichever tab that is. */
  const alone = <Result>(entryId: string, work: () => Promise<Result>) =>
    runUnlessHeld(`palvano-ad-hoc ${entryId}`, () => runAsUnsafeWork(work))

  const openIds = computed(() => Object.keys(operations.open.value).filter(findOpen))
  useQuery({
    queryKey: computed(() => ['ad-hoc-operations', ...openIds.value]),
    async queryFn() {
      for (const entryId of openIds.value) {
        // eslint-disable-next-line no-await-in-loop -- one after another on purpose
        await alone(entryId, async () => {
          const operation = findOpen(entryId)
          if (operation) onFound(await askForOutcome(operation))
        })
      }
      return null
    },
    enabled: () => openIds.value.length > 0,
    staleTime: 0,
    gcTime: 0,
    refetchInterval: ({ state }) => getRetryDelay(state.dataUpdateCount),
  })

  return {
    /** Fails with what the service answered when it wants none of it. */
    async submit(result: NewWorkoutResult, pick: SubstitutionSelection): Promise<Finding> {
      const { exerciseEntryId } = result
      const finding = await alone(exerciseEntryId, async (): Promise<Finding> => {
        if (findOpen(exerciseEntryId)) return 'earlierOpen'
        const operation = prepare(result, pick)
        if (draft.flush() && operations.keep(operation)) return send(operation)
        operations.retire(exerciseEntryId)
        return 'notKept'
      })
      return finding ?? 'beingSent'
    },
  }
}

import { isRequestIdentityChangedError } from '@/core/identityChange'
import type { AdHocOperationStatus } from '@/domain/workout'

import type { AdHocSubstitutionOperation } from '../drafts/operations'
import type { WorkoutDraft } from '../drafts/useWorkoutDraft'
import { adHocApi } from './api'
import type { Finding } from './findings'
import { isOfSameExercise, adHocOperationMatches } from './request'
import type { StoredResults } from './useStoredResults'

/** Milliseconds. An operation sent less than this ago may still be in progress: ask for it twice. */
const RECENT = 3000
const PATIENCE = 800

async function askPatiently(
  operation: AdHocSubstitutionOperation,
): Promise<AdHocOperationStatus | null> {
  const status = await adHocApi.fetchAdHocOperationStatus(operation.operationId)
  if (status || Date.now() - Date.parse(operation.submittedAt) >= RECENT) return status
  await new Promise((resolve) => setTimeout(resolve, PATIENCE))
  return adHocApi.fetchAdHocOperationStatus(operation.operationId)
}

export interface Surroundings {
  operations: WorkoutDraft['operations']
  stored: StoredResults
  /** Removes the draft of the exercise. */
  letGo: (entryId: string) => Promise<void>
}

/** Finds out whether a submitted pick from the library was stored. */
export function useOutcome({ operations, stored, letGo }: Surroundings) {
  /** Decides by the day's results on the service whether the pick was stored. */
  async function conclude(
    operation: AdHocSubstitutionOperation,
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
    if (adHocOperationMatches(result, request)) return 'applied'
    return isApplied ? 'changed' : 'recordedElsewhere'
  }

  /** Returns `otherwise` if a request fails: the outcome stays unknown and is looked up again later. */
  async function find(
    operation: AdHocSubstitutionOperation,
    ask: () => Promise<AdHocOperationStatus | null>,
    otherwise: Finding,
  ): Promise<Finding> {
    try {
      return await conclude(operation, await ask())
    } catch (error) {
      if (isRequestIdentityChangedError(error)) throw error
      operations.keep({ ...operation, state: 'unknown' })
      return otherwise
    }
  }

  return {
    afterAnswer: (
      operation: AdHocSubstitutionOperation,
      workoutResultId: string,
    ): Promise<Finding> =>
      find(operation, async () => ({ state: 'Applied', workoutResultId }), 'notLoaded'),

    /** For an operation without an answer: the connection was lost or the page closed. */
    afterSilence(operation: AdHocSubstitutionOperation): Promise<Finding> {
      operations.keep({ ...operation, state: 'unknown' })
      return find(operation, () => askPatiently(operation), 'unclear')
    },

    /** For a 409: the exercise has another result, so this operation will never be executed. */
    async afterConflict(operation: AdHocSubstitutionOperation): Promise<Finding> {
      const finding = await find(operation, async () => null, 'conflictUnclear')
      if (finding === 'conflictUnclear') return finding
      operations.retire(operation.exerciseEntryId)
      return 'conflict'
    },
  }
}

import { computed, shallowRef, watch } from 'vue'

import { isNetworkFailure } from '@/core/errors'
import type { RecordId } from '@/core/queryHooks'
import type { ProgramSummary } from '@/domain/program'

import { useClientPrograms } from '../../queries'

/**
 * Runs creations of programs for a client. One whose answer was lost may have been done all the same:
 * the client's programs, which are read again after every write, tell of it.
 */
export function useCreation(clientId: RecordId, onFound: (programId: string) => void) {
  const { data: programs, isFetching } = useClientPrograms(clientId)
  /** What there was before a creation of which nobody knows what became. */
  const before = shallowRef<readonly ProgramSummary[]>()

  async function create<Answer>(send: () => Promise<Answer>): Promise<Answer> {
    const known = programs.value
    try {
      const answer = await send()
      before.value = undefined
      return answer
    } catch (error) {
      if (isNetworkFailure(error)) before.value ??= known
      throw error
    }
  }

  watch(programs, (now) => {
    const knownIds = before.value?.map(({ id }) => id)
    const found = knownIds && now?.find(({ id }) => !knownIds.includes(id))
    if (!found) return
    before.value = undefined
    onFound(found.id)
  })

  /** Whoever tried again now might get a second program. */
  const isInDoubt = computed(() => before.value !== undefined && isFetching.value)
  return { create, isInDoubt }
}

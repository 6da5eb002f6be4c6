import { useQuery, useQueryClient } from '@tanstack/vue-query'
import { computed, toValue } from 'vue'

import { changeAnswer, refreshSoon, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { SafetyRelationship } from '@/domain/safety'

import { safetyApi, type SafetyReport } from './api'
import { sendLetter } from './sendLetter'

/** Polled, since the other person may block at any time. */
export function useSafetyRelationship(clientId: RecordId) {
  return useQuery(() => {
    const id = toValue(clientId) ?? ''
    return {
      queryKey: queryKeys.safety.relationship(id),
      queryFn: ({ signal }) => safetyApi.get(id, signal),
      enabled: id !== '',
      staleTime: 0,
      refetchInterval: refreshSoon(30_000),
    }
  })
}

/**
 * Whether the client or the trainer has blocked the other; undefined during the first reading. If that
 * fails, the service, which refuses blocked people itself, is the one to tell.
 */
export function useIsBlocked(clientId: RecordId) {
  const { data, errorUpdateCount, isPaused } = useSafetyRelationship(clientId)
  return computed(
    () =>
      data.value?.isBlocked ?? (errorUpdateCount.value > 0 || isPaused.value ? false : undefined),
  )
}

/**
 * Resolves after the new state is loaded. All queries are reloaded, since a block affects what is visible.
 */
export function useSetBlock() {
  const queryClient = useQueryClient()
  return useWrite({
    write: ({ clientId, blocked }: { clientId: string; blocked: boolean }) =>
      safetyApi.setBlock(clientId, blocked),
    wasDone: async ({ clientId, blocked }) =>
      (await safetyApi.get(clientId)).blockedByMe === blocked,
    async whenDone({ clientId, blocked }) {
      const queryKey = queryKeys.safety.relationship(clientId)
      // The new state has to hold even if the next reading fails.
      changeAnswer<SafetyRelationship>(queryClient, queryKey, ({ blockedByOther }) => ({
        isBlocked: blocked || blockedByOther,
        blockedByMe: blocked,
        blockedByOther,
      }))
      await queryClient.invalidateQueries({ queryKey })
    },
    listStale: () => [[]],
    failure: 'Не удалось изменить блокировку. Проверьте соединение и повторите.',
  })
}

export const useSendReport = () =>
  useWrite({
    write: (report: SafetyReport) => sendLetter(() => safetyApi.report(report)),
    ifLost: 'looksItself',
    failure: null,
  })

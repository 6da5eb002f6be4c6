import { useQuery, useQueryClient } from '@tanstack/vue-query'
import { toValue } from 'vue'

import { sendSurely } from '@/core/lostAnswers'
import { refreshEvery, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'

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
      refetchInterval: refreshEvery(30_000),
    }
  })
}

/**
 * Resolves after the new state is loaded. All queries are reloaded, since a block affects what is visible.
 */
export function useSetBlock() {
  const queryClient = useQueryClient()
  return useWrite(
    async ({ clientId, blocked }: { clientId: string; blocked: boolean }) => {
      await sendSurely(
        () => safetyApi.setBlock(clientId, blocked),
        () => safetyApi.get(clientId),
        ({ blockedByMe }) => blockedByMe === blocked,
      )
      await queryClient.invalidateQueries({ queryKey: queryKeys.safety.relationship(clientId) })
    },
    () => [[]],
    'Не удалось изменить блокировку. Проверьте соединение и повторите.',
  )
}

export const useSendReport = () =>
  useWrite((report: SafetyReport) => sendLetter(() => safetyApi.report(report)), undefined, null)

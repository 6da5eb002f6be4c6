/*
 * Holds the id of one import session, polls it, and turns the state of the query into a session to
 * show and a problem to report. Nothing is requested until `follow` sets the id.
 */
import { useQuery, useQueryClient } from '@tanstack/vue-query'
import { computed, ref } from 'vue'

import { ApiError } from '@/core/errors'
import { queryKeys } from '@/core/queryKeys'
import type { ImportSession } from '@/domain/programImport'

import { programImportApi } from './api'
import { isRunning } from './queries'

const isNotFound = (error: unknown): boolean => error instanceof ApiError && error.isNotFound

/** Polls one import until it has ended. */
export function useFollowedImport() {
  const queryClient = useQueryClient()
  const id = ref('')
  const { data, error, isPaused } = useQuery(() => ({
    queryKey: queryKeys.programs.importSession(id.value),
    queryFn: () => programImportApi.getImportSession(id.value),
    enabled: id.value !== '',
    staleTime: 0,
    refetchInterval: ({ state }) => {
      // A 404 ends the polling; other errors only slow it down to 5 seconds.
      if (state.error) return !isNotFound(state.error) && 5000
      return isRunning(state.data) && 2000
    },
  }))

  // A query keeps its last data when a refetch fails, so a 404 has to hide it here.
  const session = computed(() => (isNotFound(error.value) ? undefined : data.value))
  const problem = computed(() => {
    if (isNotFound(error.value)) return 'Импорт не найден.'
    if (!error.value && !isPaused.value) return ''
    const isGoingOn = isRunning(data.value) ? ' Импорт продолжает выполняться на сервере.' : ''
    return `Не удалось обновить статус.${isGoingOn}`
  })

  /** Shows the known state until the first answer. */
  function follow(known: ImportSession): void {
    // The cache is filled before the id changes, so the query finds this state under its new key.
    queryClient.setQueryData(queryKeys.programs.importSession(known.id), known)
    id.value = known.id
  }

  return { id, session, problem, follow }
}

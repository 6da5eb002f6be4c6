import { useQuery } from '@tanstack/vue-query'
import type { MaybeRef } from 'vue'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ImportRequest } from '@/domain/programImport'

import { programImportApi } from './api'

const { programs } = queryKeys

/** Polled while an import is running. */
export const useImportAiState = (enabled: MaybeRef<boolean> = true) =>
  useQuery({
    queryKey: programs.importAiState(),
    queryFn: programImportApi.getImportAiState,
    enabled,
    staleTime: 0,
    refetchInterval: ({ state: { data, error } }) =>
      (error !== null || Boolean(data?.activeImport.hasActiveImport)) && 3000,
  })

export const useAcceptImportConsent = () =>
  useWrite({
    write: programImportApi.acceptImportAiConsent,
    ifLost: 'looksItself',
    listStale: () => [programs.importAiState()],
    failure: 'Не удалось сохранить согласие',
  })

export const useRecentImports = (clientId: string) =>
  useQuery({
    queryKey: programs.imports(clientId),
    queryFn: () => programImportApi.listImportSessions(clientId),
    staleTime: 0,
  })

export const useStartImport = () =>
  useWrite({
    write: (request: ImportRequest) => programImportApi.startImportSession(request),
    ifLost: 'looksItself',
    listStale: ({ clientId }) => [programs.importAiState(), programs.imports(clientId)],
    failure: null,
  })

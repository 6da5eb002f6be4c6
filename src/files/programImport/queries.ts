import { useQuery } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ImportRequest } from '@/domain/programImport'

import { programImportApi } from './api'

const { programs } = queryKeys

/** Asked at every opening, and while another client's import keeps a new one from starting. */
export const useImportAiState = () =>
  useQuery({
    queryKey: programs.importAiState(),
    queryFn: programImportApi.getAiState,
    staleTime: 0,
    refetchInterval: ({ state }) => Boolean(state.data?.activeImport.hasActiveImport) && 5000,
  })

export const useAcceptImportConsent = () =>
  useWrite(
    programImportApi.acceptAiConsent,
    () => [programs.importAiState()],
    'Не удалось сохранить согласие',
  )

export const useRecentImports = (clientId: string) =>
  useQuery({
    queryKey: programs.imports(clientId),
    queryFn: () => programImportApi.listSessions(clientId),
    staleTime: 0,
  })

export const useStartImport = () =>
  useWrite(
    (request: ImportRequest) => programImportApi.start(request),
    ({ clientId }) => [programs.importAiState(), programs.imports(clientId)],
    'Не удалось запустить импорт',
  )

import { useQuery, type QueryClient } from '@tanstack/vue-query'
import type { MaybeRef } from 'vue'

import { useNewRecord } from '@/core/newRecords'
import { invalidate, useWrite } from '@/core/queryHooks'
import { listOwnExercises, queryKeys } from '@/core/queryKeys'
import type { ImportRequest, ImportSession } from '@/domain/programImport'

import { programImportApi } from './api'

const { programs, dashboard } = queryKeys

/** An import creates a program, and exercises that the library lacks. */
export const refreshAfterImport = (queryClient: QueryClient): void =>
  invalidate(queryClient, [programs.all(), ...listOwnExercises(), dashboard.all()])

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
    wasDone: async () => (await programImportApi.getImportAiState()).consent.accepted,
    listStale: () => [programs.importAiState()],
    failure: 'Не удалось сохранить согласие',
  })

export const useRecentImports = (clientId: string) =>
  useQuery({
    queryKey: programs.imports(clientId),
    queryFn: () => programImportApi.listImportSessions(clientId),
    staleTime: 0,
  })

export const isRunning = (session: ImportSession | undefined): boolean =>
  session?.status === 'pending' || session?.status === 'generating'

/**
 * Resolves to the session's id. After a lost answer, the running session is the one, since there is never a
 * second; one that has ended well is recognised by the dates of its program.
 */
export const useStartImport = () =>
  useWrite({
    write: useNewRecord({
      send: async (request: ImportRequest) =>
        (await programImportApi.startImportSession(request)).sessionId,
      toKey: ({ clientId }) => programs.imports(clientId),
      list: ({ clientId }) => programImportApi.listImportSessions(clientId),
      async isIt({ importedProgramId }, { startDate, durationWeeks }) {
        if (importedProgramId === null) return true
        const program = await programImportApi.getImportedProgram(importedProgramId)
        return program?.duration.startDate === startDate && program.duration.weeks === durationWeeks
      },
    }),
    ifLost: 'looksItself',
    listStale: ({ clientId }: ImportRequest) => [
      programs.importAiState(),
      programs.imports(clientId),
    ],
    failure: 'Не удалось запустить импорт',
  })

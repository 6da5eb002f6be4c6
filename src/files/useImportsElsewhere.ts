import { useQuery, useQueryClient } from '@tanstack/vue-query'
import { watch, type Ref } from 'vue'

import { getRetryDelay } from '@/core/connectivity'
import { queryKeys } from '@/core/queryKeys'

import { programImportApi } from './programImport/api'
import { isRunning, refreshAfterImport } from './programImport/queries'

interface ClientPrograms {
  getClientId: () => string
  programs: Readonly<Ref<readonly { id: string }[] | undefined>>
  /** Whether a dialog on the same page follows the imports. */
  isFollowed: () => boolean
}

/** Programs that were looked for already: those that are still missing were deleted. */
const soughtIds = new Set<string>()

/** Reads the programs again when an import that was started on another page has created one. */
export function useImportsElsewhere({ getClientId, programs, isFollowed }: ClientPrograms): void {
  const queryClient = useQueryClient()
  const { data: imports } = useQuery(() => ({
    // Not the dialog's own list, by which it shows the outcome of an import that it was closed on.
    queryKey: [...queryKeys.programs.imports(getClientId()), 'elsewhere'],
    queryFn: () => programImportApi.listImportSessions(getClientId()),
    staleTime: 0,
    refetchInterval({ state: { data, error, errorUpdateCount } }) {
      if (isFollowed()) return false
      return error ? getRetryDelay(errorUpdateCount) : data?.some(isRunning) && 3000
    },
  }))

  watch(
    [imports, programs],
    ([sessions, list]) => {
      const missingIds = (list && sessions)
        ?.flatMap(({ importedProgramId }) => importedProgramId ?? [])
        .filter((id) => !soughtIds.has(id) && !list?.some((program) => program.id === id))
      if (!missingIds?.length) return
      for (const id of missingIds) soughtIds.add(id)
      refreshAfterImport(queryClient)
    },
    { immediate: true },
  )
}

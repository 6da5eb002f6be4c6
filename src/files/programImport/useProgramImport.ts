/*
 * Joins the client's list of imports, the start of a new one and the polling of a single session.
 * A running import found in the list is followed unless another was followed before, and a newly
 * started one is followed at once. What polling brings is written back to the cached list, and the
 * caller is told the program's id once the import has succeeded.
 */
import { useQueryClient } from '@tanstack/vue-query'
import { computed, watch } from 'vue'

import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { persistQueryByKey } from '@/core/queryPersistence'
import type { ImportRequest, ImportSession } from '@/domain/programImport'
import { toast } from '@/ui/toast'

import { isRunning, useRecentImports, useStartImport } from './queries'
import { useFollowedImport } from './useFollowedImport'

/** Follows the client's running import, also one that was started before a reload. */
export function useProgramImport(clientId: string, whenImported: (programId: string) => void) {
  const queryClient = useQueryClient()
  const importsKey = queryKeys.programs.imports(clientId)
  const imports = useRecentImports(clientId)

  /** The cached list shows the import when the dialog is opened again or the page is reloaded. */
  function keepInList(session: ImportSession): void {
    // Replaces the session in its place, or puts an unknown one first; a list not loaded yet
    // counts as empty.
    queryClient.setQueryData<ImportSession[]>(importsKey, (sessions = []) =>
      sessions.some(({ id }) => id === session.id)
        ? sessions.map((known) => (known.id === session.id ? session : known))
        : [session, ...sessions],
    )
    void persistQueryByKey(importsKey, queryClient)
  }

  const { id: followedId, session, problem, follow } = useFollowedImport()

  watch(
    imports.data,
    (sessions) => {
      const running = sessions?.find(isRunning)
      // The id isn't cleared when an import ends, so later answers of the list don't take over
      // from it.
      if (running && !followedId.value) follow(running)
    },
    { immediate: true },
  )

  const { mutateAsync, isPending: isStarting } = useStartImport()

  async function start(request: Omit<ImportRequest, 'clientId'>): Promise<void> {
    const sending = mutateAsync({ clientId, ...request })
    const sessionId = await sending.catch(() => null) // a toast has shown the failure
    if (!sessionId) return
    toast.success('Импорт запущен')
    const session: ImportSession = {
      id: sessionId,
      status: 'pending',
      importedProgramId: null,
      programName: null,
      errorMessage: null,
      draft: null,
    }
    keepInList(session) // the watcher below ends when the dialog is closed
    follow(session)
  }

  watch(session, (now, before) => {
    if (now) keepInList(now)
    // Runs on the step from running to ended. A 404 makes the session undefined, which counts as
    // not running, so it refreshes the list too.
    if (isRunning(before) && !isRunning(now)) invalidate(queryClient, [importsKey])
  })
  // Watches the id rather than the session, so further changes to an imported session don't call
  // back again.
  watch(
    () => session.value?.status === 'imported' && session.value.importedProgramId,
    (programId) => {
      if (programId) whenImported(programId)
    },
  )

  const isBusy = computed(() => isStarting.value || isRunning(session.value))
  return { imports, session, problem, follow, start, isBusy }
}

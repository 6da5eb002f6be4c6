import { useQueryClient } from '@tanstack/vue-query'
import { computed, watch } from 'vue'

import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { persistQueryByKey } from '@/core/queryPersistence'
import { useCreation } from '@/core/useCreation'
import type { ImportRequest, ImportSession } from '@/domain/programImport'
import { toast } from '@/ui/toast'

import { useRecentImports, useStartImport } from './queries'
import { isRunning, useFollowedImport } from './useFollowedImport'

/** A client's imports: the one that is running is found and followed to its end. */
export function useProgramImport(clientId: string, whenImported: (programId: string) => void) {
  const queryClient = useQueryClient()
  const importsKey = queryKeys.programs.imports(clientId)
  const imports = useRecentImports(clientId)

  /** Whoever has closed the dialog or reloaded the page finds the import by it. */
  function keepInList(session: ImportSession): void {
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
      if (running && !followedId.value) follow(running)
    },
    { immediate: true },
  )

  function followFound(id: string): void {
    toast.success('Импорт запущен')
    const found = imports.data.value?.find((session) => session.id === id)
    if (found) follow(found)
  }
  const { create, isInDoubt } = useCreation(imports, followFound, 'Не удалось запустить импорт')
  const { mutateAsync, isPending: isStarting } = useStartImport()

  async function start(request: Omit<ImportRequest, 'clientId'>): Promise<void> {
    const sending = create(() => mutateAsync({ clientId, ...request }))
    const started = await sending.catch(() => null) // the user has been told
    if (!started) return
    if (typeof started === 'string') return followFound(started)
    toast.success('Импорт запущен')
    const session: ImportSession = {
      id: started.sessionId,
      status: 'pending',
      importedProgramId: null,
      programName: null,
      errorMessage: null,
      draft: null,
    }
    keepInList(session) // here, since the dialog may have been closed meanwhile
    follow(session)
  }

  watch(session, (now, before) => {
    if (now) keepInList(now)
    if (isRunning(before) && !isRunning(now)) invalidate(queryClient, [importsKey])
  })
  watch(
    () => session.value?.status === 'imported' && session.value.importedProgramId,
    (programId) => {
      if (programId) whenImported(programId)
    },
  )

  const isBusy = computed(() => isStarting.value || isRunning(session.value))
  return { imports, session, problem, follow, start, isBusy, isInDoubt }
}

import { ExplainedError } from '@/core/errors'
import { createOnce } from '@/core/lostAnswers'
import { getOpsForScope, requestOutboxSync, retryFailedOps, type OutboxOp } from '@/core/outbox'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { ClientDraftStatus } from '@/domain/client'
import { useAuthStore } from '@/identity/authStore'
import { useWriteOwner } from '@/identity/writeOwner'

import { clientDraftsApi } from './api'
import { changeCopy } from './deviceCopies'
import { draftIdOfOp } from './offlineWrites'
import { queueWrites } from './queueing'
import { withStatus } from './records'

/** Sends a draft's unsent and refused writes. Resolves to those that are still unsent. */
function useSending() {
  const auth = useAuthStore()
  const findOwner = useWriteOwner()

  return async (draftId: string): Promise<OutboxOp[]> => {
    // The service may be reachable again without this tab having noticed.
    if (auth.authMode === 'offline') await auth.recover()
    const owner = findOwner()
    const isOfDraft = (op: OutboxOp): boolean => draftIdOfOp(op) === draftId
    await queueWrites(owner, draftId)
    await retryFailedOps(owner.authorizationScopeId, isOfDraft)
    await requestOutboxSync()
    const ops = await getOpsForScope(owner.authorizationScopeId)
    return ops.filter(isOfDraft)
  }
}

export const useRetryClientDraftSync = () =>
  useWrite({
    write: useSending(),
    ifLost: 'looksItself',
    failure: 'Не удалось повторить отправку вводной',
  })

/** After a lost answer, the draft tells whether there is a client already. */
const convertOnce = createOnce<string, null, string>({
  toKey: (draftId) => draftId,
  remember: () => null,
  send: (draftId) => clientDraftsApi.convertToClient(draftId),
  async find(draftId) {
    const draft = await clientDraftsApi.getDraft(draftId)
    return draft?.convertedClientId ?? undefined
  },
})

/** Turns the draft with its intro workout into a client. Resolves to the client's id. */
export function useConvertClientDraft() {
  const findOwner = useWriteOwner()
  const send = useSending()
  return useWrite({
    write: async (draftId: string) => {
      const left = await send(draftId)
      if (left.some(({ status }) => status === 'failed')) {
        throw new ExplainedError(
          'Не удалось синхронизировать вводную. Проверьте данные и повторите.',
        )
      }
      if (left.length > 0) throw new ExplainedError('Дождитесь синхронизации вводной')
      const { authorizationScopeId } = findOwner()
      const convertedClientId = await convertOnce(draftId)
      const converted = {
        ...withStatus(ClientDraftStatus.Converted),
        convertedClientId,
        convertedOnUtc: new Date().toISOString(),
      }
      await changeCopy(authorizationScopeId, draftId, (copy) => {
        if (!copy) return undefined
        const draft = { ...copy.draft, ...converted }
        return { ...copy, draft, changedAt: Math.max(Date.now(), copy.changedAt + 1) }
      }).catch(() => undefined) // the invalidated queries read the new state from the service
      return convertedClientId
    },
    ifLost: 'looksItself',
    listStale: () => [
      queryKeys.clientDrafts.all(),
      queryKeys.clients.all(),
      queryKeys.dashboard.all(),
    ],
    failure: 'Не удалось пригласить клиента из вводной',
  })
}

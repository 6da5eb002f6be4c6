import { ExplainedError } from '@/core/errors'
import { getOpsForScope, requestOutboxSync, retryFailedOps, type OutboxOwner } from '@/core/outbox'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { ClientDraftStatus } from '@/domain/client'
import { useWriteOwner } from '@/identity/writeOwner'

import { clientDraftsApi } from './api'
import { changeDraft, withChange } from './changeDraft'
import { changeCopy } from './deviceCopies'
import {
  addExercise,
  completeIntro,
  createDraft,
  deleteExercise,
  type DraftClientData,
  type IntroEntryContent,
} from './draftChanges'
import { draftIdOfOp } from './offlineWrites'
import { queueWrites, queueWritesSoon } from './queueing'
import { newClientDraft, withStatus, type DraftName, type PickedExercise } from './records'
import { storeTyped } from './typedChanges'

/**
 * What a trainer records is done as soon as the device has it, and fails only when that can't be.
 * Screens show it at once; the service gets it when it can.
 */
export function useCreateClientDraft() {
  const findOwner = useWriteOwner()
  return useWrite(
    async (name: DraftName) => {
      const owner = findOwner()
      const draft = newClientDraft(crypto.randomUUID(), name)
      await changeCopy(owner.authorizationScopeId, draft.id, (copy) =>
        withChange(copy, createDraft(draft)),
      )
      await queueWrites(owner, draft.id)
      return draft.id
    },
    () => [],
    'Не удалось создать вводную',
  )
}

interface OfDraft {
  draftId: string
}

interface OfEntry extends OfDraft {
  entryId: string
}

/** For every letter: it is kept at once, and queued when the typing pauses, also after leaving. */
export function usePatchClientDraft() {
  const findOwner = useWriteOwner()
  return useWrite(
    async ({ draftId, data }: OfDraft & { data: Partial<DraftClientData> }) => {
      const owner = findOwner()
      await storeTyped(owner.authorizationScopeId, { draftId, data })
      queueWritesSoon(owner, draftId)
    },
    () => [],
    'Не удалось сохранить данные клиента',
  )
}

/** Gives the id of the new entry. */
export function useAddIntroExercise() {
  const findOwner = useWriteOwner()
  return useWrite(
    async ({ draftId, ...picked }: OfDraft & PickedExercise) => {
      const owner = findOwner()
      const entryId = crypto.randomUUID()
      await changeDraft(owner.authorizationScopeId, draftId, (draft) =>
        addExercise(draft, entryId, picked),
      )
      await queueWrites(owner, draftId)
      return entryId
    },
    () => [],
    'Не удалось добавить упражнение',
  )
}

/** Takes only what was changed: the rest may be newer on the device than on the card. */
export function useUpdateIntroExercise() {
  const findOwner = useWriteOwner()
  return useWrite(
    async ({ draftId, entryId, data }: OfEntry & { data: Partial<IntroEntryContent> }) => {
      const owner = findOwner()
      await storeTyped(owner.authorizationScopeId, { draftId, entryId, data })
      queueWritesSoon(owner, draftId)
    },
    () => [],
    'Не удалось сохранить упражнение',
  )
}

export function useDeleteIntroExercise() {
  const findOwner = useWriteOwner()
  return useWrite(
    async ({ draftId, entryId }: OfEntry) => {
      const owner = findOwner()
      await changeDraft(owner.authorizationScopeId, draftId, (draft) =>
        deleteExercise(draft, entryId),
      )
      await queueWrites(owner, draftId)
    },
    () => [],
    'Не удалось удалить упражнение',
  )
}

/** Whatever was recorded before it is queued before it, the last letter included. */
export function useCompleteIntro() {
  const findOwner = useWriteOwner()
  return useWrite(
    async (draftId: string) => {
      const owner = findOwner()
      await changeDraft(owner.authorizationScopeId, draftId, completeIntro)
      await queueWrites(owner, draftId)
    },
    () => [],
    'Не удалось завершить вводную',
  )
}

/** Tries again what the service has refused; gives how much that was. */
async function retryWrites(owner: OutboxOwner, draftId: string): Promise<number> {
  await queueWrites(owner, draftId)
  const isOfDraft = (op: Parameters<typeof draftIdOfOp>[0]) => draftIdOfOp(op) === draftId
  const count = await retryFailedOps(owner.authorizationScopeId, isOfDraft)
  await requestOutboxSync()
  return count
}

export function useRetryClientDraftSync() {
  const findOwner = useWriteOwner()
  return useWrite(
    (draftId: string) => retryWrites(findOwner(), draftId),
    () => [],
    'Не удалось повторить отправку вводной',
  )
}

/** Whoever becomes a client brings along all that was recorded. */
async function awaitClientDraftSync(owner: OutboxOwner, draftId: string): Promise<void> {
  await retryWrites(owner, draftId)
  const ops = await getOpsForScope(owner.authorizationScopeId)
  const left = ops.filter((op) => draftIdOfOp(op) === draftId)
  if (left.length === 0) return
  throw new ExplainedError(
    left.some(({ status }) => status === 'failed')
      ? 'Не удалось синхронизировать вводную. Проверьте данные и повторите.'
      : 'Дождитесь синхронизации вводной',
  )
}

/** Gives the id of the new client. */
export function useConvertClientDraft() {
  const findOwner = useWriteOwner()
  return useWrite(
    async (draftId: string) => {
      const owner = findOwner()
      await awaitClientDraftSync(owner, draftId)
      const convertedClientId = await clientDraftsApi.convertToClient(draftId)
      const converted = {
        ...withStatus(ClientDraftStatus.Converted),
        convertedClientId,
        convertedOnUtc: new Date().toISOString(),
      }
      await changeCopy(owner.authorizationScopeId, draftId, (copy) => {
        if (!copy) return undefined
        const draft = { ...copy.draft, ...converted }
        return { ...copy, draft, changedAt: Math.max(Date.now(), copy.changedAt + 1) }
      })
      return convertedClientId
    },
    () => [queryKeys.clientDrafts.all(), queryKeys.clients.all(), queryKeys.dashboard.all()],
    'Не удалось пригласить клиента из вводной',
  )
}

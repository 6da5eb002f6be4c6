import { useWrite } from '@/core/queryHooks'
import { useWriteOwner } from '@/identity/writeOwner'

import { changeDraft, withChange } from './changeDraft'
import { changeCopy } from './deviceCopies'
import {
  addExercise,
  completeIntro,
  createDraft,
  deleteExercise,
  type DraftClientData,
} from './draftChanges'
import type { EntryChanges } from './entryChanges'
import { queueWrites, queueWritesSoon } from './queueing'
import { newClientDraft, type DraftName, type PickedExercise } from './records'
import { storeTyped } from './typedChanges'

/**
 * Like all writes below: succeeds as soon as the device has stored the change. The outbox sends it later.
 */
export function useCreateClientDraft() {
  const findOwner = useWriteOwner()
  return useWrite({
    write: async (name: DraftName) => {
      const owner = findOwner()
      const draft = newClientDraft(crypto.randomUUID(), name)
      await changeCopy(owner.authorizationScopeId, draft.id, (copy) =>
        withChange(copy, createDraft(draft)),
      )
      await queueWrites(owner, draft.id)
      return draft.id
    },
    ifLost: 'neverSent',
    failure: 'Не удалось создать вводную',
  })
}

interface OfDraft {
  draftId: string
}

interface OfEntry extends OfDraft {
  entryId: string
}

/**
 * Changes the personal data. Call it for every typed letter: it is stored at once and sent after a pause.
 */
export function usePatchClientDraft() {
  const findOwner = useWriteOwner()
  return useWrite({
    write: async ({ draftId, data }: OfDraft & { data: Partial<DraftClientData> }) => {
      const owner = findOwner()
      await storeTyped(owner.authorizationScopeId, { draftId, data })
      queueWritesSoon(owner, draftId)
    },
    ifLost: 'neverSent',
    failure: 'Не удалось сохранить данные клиента',
  })
}

/** Resolves to the new entry's id. */
export function useAddIntroExercise() {
  const findOwner = useWriteOwner()
  return useWrite({
    write: async ({ draftId, ...picked }: OfDraft & PickedExercise) => {
      const owner = findOwner()
      const entryId = crypto.randomUUID()
      await changeDraft(owner.authorizationScopeId, draftId, (draft) =>
        addExercise(draft, entryId, picked),
      )
      await queueWrites(owner, draftId)
      return entryId
    },
    ifLost: 'neverSent',
    failure: 'Не удалось добавить упражнение',
  })
}

/** Pass changed fields only: the stored draft may have newer values for the others. */
export function useUpdateIntroExercise() {
  const findOwner = useWriteOwner()
  return useWrite({
    write: async ({ draftId, entryId, data }: OfEntry & { data: EntryChanges }) => {
      const owner = findOwner()
      await storeTyped(owner.authorizationScopeId, { draftId, entryId, data })
      queueWritesSoon(owner, draftId)
    },
    ifLost: 'neverSent',
    failure: 'Не удалось сохранить упражнение',
  })
}

export function useDeleteIntroExercise() {
  const findOwner = useWriteOwner()
  return useWrite({
    write: async ({ draftId, entryId }: OfEntry) => {
      const owner = findOwner()
      await changeDraft(owner.authorizationScopeId, draftId, (draft) =>
        deleteExercise(draft, entryId),
      )
      await queueWrites(owner, draftId)
    },
    ifLost: 'neverSent',
    failure: 'Не удалось удалить упражнение',
  })
}

/** Queues all earlier changes first, including text that was typed last. */
export function useCompleteIntro() {
  const findOwner = useWriteOwner()
  return useWrite({
    write: async (draftId: string) => {
      const owner = findOwner()
      await changeDraft(owner.authorizationScopeId, draftId, completeIntro)
      await queueWrites(owner, draftId)
    },
    ifLost: 'neverSent',
    failure: 'Не удалось завершить вводную',
  })
}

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
  type IntroEntryContent,
} from './draftChanges'
import { queueWrites, queueWritesSoon } from './queueing'
import { newClientDraft, type DraftName, type PickedExercise } from './records'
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

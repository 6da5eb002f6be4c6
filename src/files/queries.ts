/*
 * Reads and changes a client's attachments through cached queries. The list, the details and the
 * parsed content have separate keys, so one change can touch several answers. Saving and deleting
 * edit the cached list at once and also name it as stale. Saving and downloading share a check
 * that clears a file found to be gone, while a detail that comes back null makes the list stale.
 */
import { useQuery, useQueryClient, type QueryClient } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { ApiError } from '@/core/errors'
import { forgetRecord } from '@/core/forgetRecord'
import { changeAnswer, invalidate, useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ClientAttachment } from '@/domain/attachment'

import { clientAttachmentsApi, type AttachmentWords } from './api'

const { clientAttachments } = queryKeys

export const useClientAttachments = (clientId: RecordId) =>
  useQueryById(clientId, clientAttachments.list, clientAttachmentsApi.list)

/**
 * In milliseconds; an attachment's details count as fresh for this long.
 */
const AGE_OF_NEWS = 30_000

/** The attachment's data; null if it was deleted. */
export function useClientAttachment(
  clientId: MaybeRefOrGetter<string>,
  attachmentId: MaybeRefOrGetter<string>,
) {
  const queryClient = useQueryClient()
  // The options are a function, so a change of either id switches to another key. The entry from
  // the list is shown at once, but its date of 0 makes it stale, so the details are still
  // requested.
  return useQuery(() => {
    const ids = [toValue(clientId), toValue(attachmentId)] as const
    const listKey = clientAttachments.list(ids[0])
    return {
      queryKey: clientAttachments.detail(...ids),
      async queryFn() {
        // Null here means deleted, and it is cached like any other answer.
        const attachment = await clientAttachmentsApi.get(...ids)
        // The cached list still contains the deleted attachment.
        if (!attachment) invalidate(queryClient, [listKey])
        return attachment
      },
      enabled: !ids.includes(''),
      // The cached list has the title already.
      initialData: () =>
        queryClient.getQueryData<ClientAttachment[]>(listKey)?.find(({ id }) => id === ids[1]),
      initialDataUpdatedAt: 0,
      // A deleted attachment never comes back, so there is no need to ask again.
      staleTime: ({ state }) => (state.data === null ? 'static' : AGE_OF_NEWS),
    }
  })
}

/** The parsed content of an attachment. Sends no request while `attachmentId` is empty. */
export const useClientAttachmentContent = (
  clientId: MaybeRefOrGetter<string>,
  attachmentId: MaybeRefOrGetter<string>,
) =>
  useQuery(() => {
    // Read inside the function so that the query follows changes of the ids.
    const ids = [toValue(clientId), toValue(attachmentId)] as const
    return {
      queryKey: clientAttachments.content(...ids),
      queryFn: () => clientAttachmentsApi.getContent(...ids),
      enabled: !ids.includes(''),
      // Files never change. `shallow` saves making each of thousands of cells reactive.
      staleTime: Infinity,
      shallow: true,
    }
  })

interface OfAttachment {
  clientId: string
  id: string
}

const detailOf = ({ clientId, id }: OfAttachment) => clientAttachments.detail(clientId, id)
const contentOf = ({ clientId, id }: OfAttachment) => clientAttachments.content(clientId, id)

/**
 * Edits the cached list of the attachment's client; the attachment's own id is left to `change`.
 */
function changeList(
  queryClient: QueryClient,
  { clientId }: OfAttachment,
  change: (list: ClientAttachment[]) => ClientAttachment[],
): void {
  changeAnswer(queryClient, clientAttachments.list(clientId), change)
}

const dropFromList = (queryClient: QueryClient, attachment: OfAttachment): void =>
  changeList(queryClient, attachment, (list) => list.filter(({ id }) => id !== attachment.id))

/** On a 404 the file was deleted elsewhere, so it is removed from all cached answers. */
async function noticeLoss<Answer>(
  queryClient: QueryClient,
  attachment: OfAttachment,
  pending: Promise<Answer>,
): Promise<Answer> {
  try {
    // The `await` is needed: a promise returned without it would reject outside this `try`.
    return await pending
  } catch (error) {
    if (error instanceof ApiError && error.isNotFound) {
      queryClient.removeQueries({ queryKey: contentOf(attachment) })
      // Null is the answer for a deleted attachment. It also makes the details static, so they
      // aren't requested again as stale.
      queryClient.setQueryData(detailOf(attachment), null)
      dropFromList(queryClient, attachment)
    }
    // The caller still has to learn that its request failed, whatever was cleared above.
    throw error
  }
}

export function useUpdateClientAttachment() {
  const queryClient = useQueryClient()
  return useWrite({
    // Splits the words from the ids, so that the rest can serve as the attachment for the cache
    // helpers.
    write: ({ data, ...attachment }: OfAttachment & { data: AttachmentWords }) => {
      const { clientId, id } = attachment
      const pending = clientAttachmentsApi.update(clientId, id, data)
      return noticeLoss(queryClient, attachment, pending)
    },
    // Compares both words with what the service holds. For a deleted attachment `stored` is null,
    // so the title compares as undefined and the update doesn't count as done.
    async wasDone({ clientId, id, data }) {
      const stored = await clientAttachmentsApi.get(clientId, id)
      return stored?.title === data.title && stored.note === data.note
    },
    whenDone({ data, ...attachment }) {
      const { id } = attachment
      // Serves both the list and the details. Entries with another id are returned as the same
      // object.
      const rename = (known: ClientAttachment) => (known.id === id ? { ...known, ...data } : known)
      changeList(queryClient, attachment, (list) => list.map(rename))
      changeAnswer(queryClient, detailOf(attachment), rename)
    },
    // The content is included although it otherwise stays fresh forever.
    listStale: (attachment) => [
      clientAttachments.list(attachment.clientId),
      detailOf(attachment),
      contentOf(attachment),
    ],
    failure: 'Не удалось сохранить',
  })
}

export function useDeleteClientAttachment() {
  const queryClient = useQueryClient()
  return useWrite({
    write: ({ clientId, id }: OfAttachment) => clientAttachmentsApi.delete(clientId, id),
    ifLost: 'sendAgain',
    // Takes the entry out of the list first, then waits until the record itself is forgotten.
    async whenDone(attachment) {
      dropFromList(queryClient, attachment)
      await forgetRecord(queryClient, attachment.id, detailOf(attachment))
    },
    listStale: ({ clientId }) => [clientAttachments.list(clientId)],
    failure: 'Не удалось удалить файл',
  })
}

/** The address answers with a download, so the page stays open. */
export function useDownloadClientAttachment() {
  const queryClient = useQueryClient()
  return useWrite({
    // Asks for a new address with each download. If the file is gone, `noticeLoss` clears it from
    // the cache and throws, so the page isn't sent anywhere.
    write: async (attachment: OfAttachment) => {
      const pending = clientAttachmentsApi.getDownloadUrl(attachment.clientId, attachment.id)
      const { downloadUrl } = await noticeLoss(queryClient, attachment, pending)
      location.assign(downloadUrl)
    },
    ifLost: 'sendAgain',
    failure: 'Не удалось скачать файл',
  })
}

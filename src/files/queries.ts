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

const AGE_OF_NEWS = 30_000

/** Null for one that is gone. */
export function useClientAttachment(
  clientId: MaybeRefOrGetter<string>,
  attachmentId: MaybeRefOrGetter<string>,
) {
  const queryClient = useQueryClient()
  return useQuery(() => {
    const ids = [toValue(clientId), toValue(attachmentId)] as const
    const listKey = clientAttachments.list(ids[0])
    return {
      queryKey: clientAttachments.detail(...ids),
      async queryFn() {
        const attachment = await clientAttachmentsApi.get(...ids)
        // The list by which somebody has come here doesn't know yet that it is gone.
        if (!attachment) invalidate(queryClient, [listKey])
        return attachment
      },
      enabled: !ids.includes(''),
      // What it is called is known from the list.
      initialData: () =>
        queryClient.getQueryData<ClientAttachment[]>(listKey)?.find(({ id }) => id === ids[1]),
      initialDataUpdatedAt: 0,
      // What is gone stays gone: nobody asks for it again.
      staleTime: ({ state }) => (state.data === null ? 'static' : AGE_OF_NEWS),
    }
  })
}

/** Nothing is read as long as no attachment is chosen. */
export const useClientAttachmentContent = (
  clientId: MaybeRefOrGetter<string>,
  attachmentId: MaybeRefOrGetter<string>,
) =>
  useQuery(() => {
    const ids = [toValue(clientId), toValue(attachmentId)] as const
    return {
      queryKey: clientAttachments.content(...ids),
      queryFn: () => clientAttachmentsApi.getContent(...ids),
      enabled: !ids.includes(''),
      // A file never changes, and to watch each of its cells would hold the page up.
      staleTime: Infinity,
      shallow: true,
    }
  })

interface OfAttachment {
  clientId: string
  id: string
}

/** When it turns out that somebody else has deleted the file, its page says so without asking again. */
async function whileThere<Answer>(
  queryClient: QueryClient,
  { clientId, id }: OfAttachment,
  pending: Promise<Answer>,
): Promise<Answer> {
  try {
    return await pending
  } catch (error) {
    if (error instanceof ApiError && error.isNotFound) {
      queryClient.removeQueries({ queryKey: clientAttachments.content(clientId, id) })
      queryClient.setQueryData(clientAttachments.detail(clientId, id), null)
      dropFromList(queryClient, { clientId, id })
    }
    throw error
  }
}

const dropFromList = (queryClient: QueryClient, { clientId, id }: OfAttachment): void =>
  changeAnswer<ClientAttachment[]>(queryClient, clientAttachments.list(clientId), (list) =>
    list.filter((attachment) => attachment.id !== id),
  )

export function useUpdateClientAttachment() {
  const queryClient = useQueryClient()
  return useWrite(
    async ({ data, ...attachment }: OfAttachment & { data: AttachmentWords }) => {
      const { clientId, id } = attachment
      await whileThere(queryClient, attachment, clientAttachmentsApi.update(clientId, id, data))
      // At once: it is what was typed.
      changeAnswer<ClientAttachment[]>(queryClient, clientAttachments.list(clientId), (list) =>
        list.map((known) => (known.id === id ? { ...known, ...data } : known)),
      )
      changeAnswer<ClientAttachment>(
        queryClient,
        clientAttachments.detail(clientId, id),
        (known) => ({ ...known, ...data }),
      )
    },
    ({ clientId, id }) => [
      clientAttachments.list(clientId),
      clientAttachments.detail(clientId, id),
      clientAttachments.content(clientId, id),
    ],
    'Не удалось сохранить',
  )
}

export function useDeleteClientAttachment() {
  const queryClient = useQueryClient()
  return useWrite(
    async (attachment: OfAttachment) => {
      const { clientId, id } = attachment
      await clientAttachmentsApi.delete(clientId, id)
      dropFromList(queryClient, attachment)
      await forgetRecord(queryClient, id, clientAttachments.detail(clientId, id))
    },
    // A lost answer leaves its page in doubt.
    ({ clientId, id }) => [
      clientAttachments.list(clientId),
      clientAttachments.detail(clientId, id),
    ],
    'Не удалось удалить файл',
  )
}

/** Sends the whole window to the file as it was uploaded, which the browser saves. */
export function useDownloadClientAttachment() {
  const queryClient = useQueryClient()
  return useWrite(
    async (attachment: OfAttachment) => {
      const { clientId, id } = attachment
      const { downloadUrl } = await whileThere(
        queryClient,
        attachment,
        clientAttachmentsApi.getDownloadUrl(clientId, id),
      )
      location.assign(downloadUrl)
    },
    () => [],
    'Не удалось скачать файл',
  )
}

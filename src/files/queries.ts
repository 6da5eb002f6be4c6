import { useQuery } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { useQueryById, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'

import { clientAttachmentsApi } from './api'

const { clientAttachments } = queryKeys

export const useClientAttachments = (clientId: RecordId) =>
  useQueryById(clientId, clientAttachments.list, clientAttachmentsApi.list)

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

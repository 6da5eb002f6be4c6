/*
 * Uploads one file for a client in three steps: it asks for a grant, transfers the file with it,
 * then confirms the stored key along with title and note. `store` does the first two and `send`
 * adds the third; `upload` runs `send` through `useWrite`, refetches the client's list and hands
 * over the id found there. The transfer and the error handling share an abort controller that
 * fires when the calling scope is disposed.
 */
import { useQueryClient } from '@tanstack/vue-query'
import { onScopeDispose, ref } from 'vue'

import { getIdentitySignal } from '@/core/identityChange'
import { useNewRecord } from '@/core/newRecords'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { assertFormGrant } from '@/core/uploads'
import type { ClientAttachment } from '@/domain/attachment'
import { uploadWithRetry } from '@/media/uploadWithRetry'
import { toast } from '@/ui/toast'

import { clientAttachmentsApi, type NewAttachment } from '../api'
import { useClientAttachments } from '../queries'
import { contentTypeOf } from './tableFile'

/** Whether the stored file is the uploaded one, as far as the list shows it. */
const isFrom = (attachment: ClientAttachment, sent: NewAttachment): boolean =>
  attachment.title === sent.title &&
  (attachment.note || null) === sent.note &&
  attachment.originalFileName === sent.originalFileName &&
  attachment.sizeBytes === sent.sizeBytes

export interface AttachmentDraft {
  file: File
  title: string
  note: string
}

/** An upload is aborted when its screen is closed. */
export function useAttachmentUpload(
  clientId: string,
  whenUploaded: (attachmentId: string | undefined) => void,
) {
  const queryClient = useQueryClient()
  const queryKey = queryKeys.clientAttachments.list(clientId)
  const progress = ref(0)
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort())

  useClientAttachments(clientId)
  const confirm = useNewRecord({
    send: (attachment: NewAttachment) => clientAttachmentsApi.confirmUpload(clientId, attachment),
    toKey: () => queryKey,
    list: () => clientAttachmentsApi.list(clientId),
    isIt: isFrom,
  })

  /** A stored file isn't uploaded again, and by its key the service recognises a repeated confirmation. */
  const storedKeys = new WeakMap<File, string>()

  async function store(file: File, contentType: string): Promise<string> {
    const stored = storedKeys.get(file)
    // When the confirmation failed after a finished transfer, a second try with the same File
    // object ends here, without a new grant. The map goes by object identity, so another File with
    // equal content is uploaded anew.
    if (stored) return stored
    const about = { fileName: file.name, contentType, sizeBytes: file.size }
    const grant = await clientAttachmentsApi.generateUploadGrant(clientId, about)
    assertFormGrant(grant)
    const signal = AbortSignal.any([leaving.signal, getIdentitySignal()])
    const onProgress = (percent: number): void => void (progress.value = percent)
    await uploadWithRetry(file, { grant, contentType, signal, onProgress })
    // An abort that arrives just as the transfer ends stops here, before the key is remembered and
    // before the confirmation is sent.
    signal.throwIfAborted()
    storedKeys.set(file, grant.key)
    return grant.key
  }

  /** Undefined when the upload was aborted by closing the screen, which is no error. */
  async function send({ file, title, note }: AttachmentDraft): Promise<NewAttachment | undefined> {
    const contentType = contentTypeOf(file) ?? ''
    progress.value = 0
    try {
      const attachment = {
        storageKey: await store(file, contentType),
        originalFileName: file.name,
        contentType,
        sizeBytes: file.size,
        title: title.trim(),
        note: note.trim() || null,
      }
      await confirm(attachment)
      return attachment
    } catch (error) {
      // Only the closing of the screen is silent: an abort by the identity signal alone is thrown
      // on like other errors.
      if (leaving.signal.aborted) return undefined
      throw error
    }
  }
  const { mutateAsync } = useWrite({
    write: send,
    ifLost: 'looksItself',
    listStale: () => [queryKey],
    failure: 'Не удалось загрузить файл',
  })

  async function upload(draft: AttachmentDraft): Promise<void> {
    const sent = await mutateAsync(draft)
    if (!sent) return
    // With `cancelRefetch: false`, a fetch of the list that is already running is awaited instead
    // of being cancelled and started again.
    await queryClient.refetchQueries({ queryKey }, { cancelRefetch: false })
    // Several attachments can agree in title, note, name and size, so the latest by `createdOnUtc`
    // wins. Without a match the caller gets undefined as the id.
    const [newest] = (queryClient.getQueryData<ClientAttachment[]>(queryKey) ?? [])
      .filter((attachment) => isFrom(attachment, sent))
      .sort((one, other) => other.createdOnUtc.localeCompare(one.createdOnUtc))
    toast.success('Файл загружен')
    whenUploaded(newest?.id)
  }

  return { upload, progress }
}

import { useQueryClient } from '@tanstack/vue-query'
import { onScopeDispose, ref } from 'vue'

import { getIdentitySignal } from '@/core/identityChange'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { assertFormGrant } from '@/core/uploads'
import { useCreation } from '@/core/useCreation'
import type { ClientAttachment } from '@/domain/attachment'
import { uploadWithRetry } from '@/media/uploadWithRetry'
import { toast } from '@/ui/toast'

import { clientAttachmentsApi } from '../api'
import { useClientAttachments } from '../queries'
import { contentTypeOf } from './tableFile'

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

  function finish(attachmentId: string | undefined): void {
    toast.success('Файл загружен')
    whenUploaded(attachmentId)
  }
  const { create, isInDoubt } = useCreation(useClientAttachments(clientId), finish, null)

  /** A stored file isn't uploaded again, and by its key the service recognises a repeated confirmation. */
  const storedKeys = new WeakMap<File, string>()

  async function store(file: File, contentType: string): Promise<string> {
    const stored = storedKeys.get(file)
    if (stored) return stored
    const about = { fileName: file.name, contentType, sizeBytes: file.size }
    const grant = await clientAttachmentsApi.generateUploadGrant(clientId, about)
    assertFormGrant(grant)
    const signal = AbortSignal.any([leaving.signal, getIdentitySignal()])
    const onProgress = (percent: number): void => void (progress.value = percent)
    await uploadWithRetry(file, { grant, contentType, signal, onProgress })
    signal.throwIfAborted()
    storedKeys.set(file, grant.key)
    return grant.key
  }

  /** False when the upload was aborted by closing the screen, which is no error. */
  async function send({ file, title, note }: AttachmentDraft): Promise<boolean> {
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
      await create(() => clientAttachmentsApi.confirmUpload(clientId, attachment))
      return true
    } catch (error) {
      if (leaving.signal.aborted) return false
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
    const readList = () => queryClient.getQueryData<ClientAttachment[]>(queryKey) ?? []
    const known = readList().map(({ id }) => id)
    if (!(await mutateAsync(draft))) return
    await queryClient.refetchQueries({ queryKey }, { cancelRefetch: false })
    finish(readList().find(({ id }) => !known.includes(id))?.id)
  }

  return { upload, progress, isInDoubt }
}

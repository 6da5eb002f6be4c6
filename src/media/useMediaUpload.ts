import { computed, onScopeDispose, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'

import { ApiError, getErrorMessage } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { getIdentitySignal } from '@/core/identityChange'
import {
  assertFormGrant,
  createUploadCancelledError,
  MEDIA_KINDS,
  mediaApi,
  mediaKindFromMime,
  mimeBaseType,
  type MediaKind,
  type MediaUploadCategory,
} from '@/core/uploads'

import { allowedTypes, findContentFault, findMediaFault } from './mediaRules'
import { pickMediaFile, type CaptureSource } from './pickers'
import { uploadWithRetry } from './uploadWithRetry'

export interface MediaUploadOptions {
  category: MediaUploadCategory
  accept?: readonly MediaKind[]
  maxFiles?: number
  /** Whose record the files will belong to. */
  targetClientId?: MaybeRefOrGetter<string | null | undefined>
}

export interface MediaUploadItem {
  readonly id: string
  readonly file: File
  readonly type: MediaKind
  readonly progress: number
  readonly status: 'pending' | 'uploading' | 'done' | 'error'
  /** The name of the stored file. */
  readonly key?: string
  readonly error?: string
  readonly previewUrl?: string
}

function describeFailure(error: unknown): string {
  if (error instanceof ApiError) return getErrorMessage(error)
  // The browser's own errors are not written for the user.
  const isOwn = error instanceof Error && !(error instanceof DOMException)
  return getErrorMessage(error, (isOwn && error.message) || 'Ошибка загрузки')
}

/** Files on their way into the object storage, given up together with the component they serve. */
export function useMediaUpload(options: MediaUploadOptions) {
  const { category, accept = MEDIA_KINDS, maxFiles = 1, targetClientId } = options
  const uploads = shallowRef<readonly MediaUploadItem[]>([])
  const running = new Map<string, AbortController>()
  const acceptString = allowedTypes(accept).join(',')
  let isDisposed = false

  const validateFile = (file: File): string | null => findMediaFault(file, category, accept)

  function addItem(file: File) {
    const kind = mediaKindFromMime(mimeBaseType(file.type))
    let item: MediaUploadItem = {
      id: crypto.randomUUID(),
      file,
      type: kind ?? 'image',
      progress: 0,
      status: 'pending',
      previewUrl: kind && kind !== 'audio' ? URL.createObjectURL(file) : undefined,
    }
    uploads.value = [...uploads.value, item]
    return {
      id: item.id,
      update(changes: Partial<MediaUploadItem>): MediaUploadItem {
        item = { ...item, ...changes }
        uploads.value = uploads.value.map((other) => (other.id === item.id ? item : other))
        return item
      },
    }
  }

  /** Returns the name of the stored file. */
  async function send(
    file: File,
    signal: AbortSignal,
    onProgress: (progress: number) => void,
  ): Promise<string> {
    const contentType = mimeBaseType(file.type)
    const clientId = toValue(targetClientId)
    const grant = await mediaApi.getUploadUrl({
      fileName: file.name,
      contentType,
      category,
      sizeBytes: file.size,
      ...(clientId && { targetClientId: clientId }),
    })
    signal.throwIfAborted()
    assertFormGrant(grant)
    await uploadWithRetry(file, { grant, contentType, signal, onProgress })
    signal.throwIfAborted()
    return grant.key
  }

  async function uploadFile(file: File): Promise<MediaUploadItem> {
    if (isDisposed) throw createUploadCancelledError()
    const isFull = uploads.value.filter(({ status }) => status !== 'error').length >= maxFiles
    const { id, update } = addItem(file)
    const fail = (error: string): MediaUploadItem => update({ status: 'error', error })

    const fault = isFull ? `Максимум ${maxFiles} файлов` : validateFile(file)
    if (fault) return fail(fault)

    const controller = new AbortController()
    const signal = AbortSignal.any([controller.signal, getIdentitySignal()])
    running.set(id, controller)
    try {
      const contentFault = await findContentFault(file)
      if (contentFault) return fail(contentFault)
      signal.throwIfAborted()
      update({ status: 'uploading' })
      const key = await send(file, signal, (progress) => update({ progress }))
      return update({ status: 'done', progress: 100, key })
    } catch (error) {
      if (signal.aborted) return fail(createUploadCancelledError().message)
      const text = describeFailure(error)
      showApiErrorToast(error, text)
      return fail(text)
    } finally {
      running.delete(id)
    }
  }

  /** Lets the user choose or take one file. */
  async function pickAndUpload(
    kind: MediaKind,
    source: CaptureSource = 'prompt',
  ): Promise<MediaUploadItem[]> {
    const identity = getIdentitySignal()
    const file = await pickMediaFile(kind, acceptString, source)
    return file && !isDisposed && !identity.aborted ? [await uploadFile(file)] : []
  }

  function release({ id, previewUrl }: MediaUploadItem): void {
    running.get(id)?.abort()
    if (previewUrl) URL.revokeObjectURL(previewUrl)
  }

  function removeUpload(id: string): void {
    uploads.value.filter((item) => item.id === id).forEach(release)
    uploads.value = uploads.value.filter((item) => item.id !== id)
  }

  function clearAll(): void {
    uploads.value.forEach(release)
    uploads.value = []
  }

  onScopeDispose(() => {
    isDisposed = true
    clearAll()
  })

  return {
    uploads,
    isUploading: computed(() =>
      uploads.value.some(({ status }) => status === 'pending' || status === 'uploading'),
    ),
    completedKeys: computed(() => uploads.value.flatMap(({ key }) => key ?? [])),
    acceptString,
    validateFile,
    uploadFile,
    pickAndUpload,
    removeUpload,
    clearAll,
  }
}

import { computed, onScopeDispose, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'

import { ApiError, getErrorMessage } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { getIdentitySignal } from '@/core/identityChange'
import {
  createUploadCancelledError,
  MEDIA_KINDS,
  mediaApi,
  mediaKindFromMime,
  mimeBaseType,
  type MediaKind,
  type MediaUploadCategory,
  type UploadGrant,
  type UploadGrantRequest,
} from '@/core/uploads'

import { allowedTypes, findContentFault, findMediaFault } from './mediaRules'
import { pickMediaFile, type CaptureSource } from './pickers'
import { storeFile } from './storeFile'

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
  /** It was not refused: the same file may arrive another time. */
  readonly canRetry?: boolean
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
    const item: MediaUploadItem = {
      id: crypto.randomUUID(),
      file,
      type: kind ?? 'image',
      progress: 0,
      status: 'pending',
      previewUrl: kind && kind !== 'audio' ? URL.createObjectURL(file) : undefined,
    }
    uploads.value = [...uploads.value, item]
    return item
  }

  /** One that was removed meanwhile stays so. */
  function replace(item: MediaUploadItem): MediaUploadItem {
    uploads.value = uploads.value.map((other) => (other.id === item.id ? item : other))
    return item
  }

  function requestGrant(file: UploadGrantRequest): Promise<UploadGrant> {
    const clientId = toValue(targetClientId)
    return mediaApi.getUploadUrl({
      ...file,
      category,
      ...(clientId && { targetClientId: clientId }),
    })
  }

  async function send(given: MediaUploadItem): Promise<MediaUploadItem> {
    const { id, file } = given
    let item = given
    const update = (changes: Partial<MediaUploadItem>): MediaUploadItem =>
      (item = replace({ ...item, ...changes }))
    const fail = (error: string, canRetry = false): MediaUploadItem =>
      update({ status: 'error', error, canRetry })

    const controller = new AbortController()
    const signal = AbortSignal.any([controller.signal, getIdentitySignal()])
    running.set(id, controller)
    try {
      const contentFault = await findContentFault(file)
      if (contentFault) return fail(contentFault)
      signal.throwIfAborted()
      update({ status: 'uploading' })
      const onProgress = (progress: number): void => void update({ progress })
      const key = await storeFile(file, { requestGrant, signal, onProgress })
      return update({ status: 'done', progress: 100, key })
    } catch (error) {
      if (signal.aborted) return fail(createUploadCancelledError().message)
      const text = describeFailure(error)
      showApiErrorToast(error, text)
      return fail(text, true)
    } finally {
      running.delete(id)
    }
  }

  async function uploadFile(file: File): Promise<MediaUploadItem> {
    if (isDisposed) throw createUploadCancelledError()
    const isFull = uploads.value.filter(({ status }) => status !== 'error').length >= maxFiles
    const item = addItem(file)
    const fault = isFull ? `Максимум ${maxFiles} файлов` : validateFile(file)
    return fault ? replace({ ...item, status: 'error', error: fault }) : send(item)
  }

  /** For a file that has failed to arrive; it keeps its place. */
  async function retryUpload(id: string): Promise<MediaUploadItem | undefined> {
    const failed = uploads.value.find((item) => item.id === id && item.canRetry)
    if (!failed) return undefined
    const { error: _, canRetry: __, ...item } = failed
    return send(replace({ ...item, status: 'pending', progress: 0 }))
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
    retryUpload,
    pickAndUpload,
    removeUpload,
    clearAll,
  }
}

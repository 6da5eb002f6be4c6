import { computed, onScopeDispose, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'

import { ApiError, ExplainedError, getErrorMessage } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { getIdentitySignal } from '@/core/identityChange'
import { isNative } from '@/core/platform'
import {
  createUploadCancelledError,
  isStagedNativeFile,
  MEDIA_KINDS,
  mediaApi,
  mediaKindFromMime,
  mimeBaseType,
  UPLOAD_NETWORK_ERROR_MESSAGE,
  type MediaKind,
  type UploadGrant,
  type UploadGrantRequest,
  type UploadInput,
} from '@/core/uploads'
import { toast } from '@/ui/toast'

import type { CaptureSource } from './devicePickers'
import { allowedTypes, findMediaFault, toCategory, type MediaCategories } from './mediaRules'
import { pickMediaFile } from './pickers'
import { prepareMedia } from './prepareMedia'
import { countAsReady } from './preparePhoto'
import { storeFile, type FileStoring } from './storeFile'
import { useCameraCapture } from './useCameraCapture'

export interface MediaUploadOptions {
  category: MediaCategories
  accept?: readonly MediaKind[]
  maxFiles?: number
  /** The client to whom the files will belong. */
  targetClientId?: MaybeRefOrGetter<string | null | undefined>
  /** The draft to which the files belong. Its files are kept on the device after the page is closed. */
  draft?: {
    /** The draft's key, unique on the device. */
    place: string
    has: (storageKey: string) => boolean
    /** Called when an upload started by an earlier page is complete. */
    take?: (item: MediaUploadItem) => void
  }
}

export interface MediaUploadItem {
  readonly id: string
  readonly file: UploadInput
  /** The set that a workout video shows. */
  readonly setNumber?: number
  readonly type: MediaKind
  readonly progress: number
  readonly status: 'pending' | 'uploading' | 'done' | 'error'
  /** The storage key, set after the upload. */
  readonly key?: string
  readonly error?: string
  /** The upload failed but the file wasn't refused, so it can be retried. */
  readonly canRetry?: boolean
  readonly previewUrl?: string
}

type Following = Omit<FileStoring, 'requestGrant'>

/** Loaded only when files must be kept after the page is closed: in native shells and for drafts. */
const loadStagedFiles = () => import('./stagedFiles')

/** Deletes a discarded file, which a native shell or a draft would otherwise keep. */
export async function dropFile(file: UploadInput, isOfDraft = false): Promise<void> {
  if (isOfDraft || isStagedNativeFile(file)) await (await loadStagedFiles()).dropStagedFile(file)
}

function describeFailure(error: unknown): string {
  if (error instanceof ApiError) return getErrorMessage(error)
  // Only messages in Russian are written for the user; others come from the device.
  const isOwn = error instanceof Error && /[а-я]/.test(error.message)
  return getErrorMessage(error, (isOwn && error.message) || 'Ошибка загрузки')
}

/** Uploads files to the object storage. Running uploads are cancelled when the component is unmounted. */
export function useMediaUpload(options: MediaUploadOptions) {
  const { category, accept = MEDIA_KINDS, maxFiles = 1, targetClientId, draft } = options
  const uploads = shallowRef<readonly MediaUploadItem[]>([])
  const running = new Map<string, AbortController>()
  const acceptString = allowedTypes(accept).join(',')
  const tooMany = `Максимум ${maxFiles} файлов`
  const { capture } = useCameraCapture()
  let isDisposed = false

  const isFull = (): boolean =>
    uploads.value.filter(({ status }) => status !== 'error').length >= maxFiles

  function addItem(file: UploadInput, setNumber?: number) {
    const kind = mediaKindFromMime(mimeBaseType(file.type))
    const isShown = kind && kind !== 'audio' && !isStagedNativeFile(file)
    const item: MediaUploadItem = {
      id: crypto.randomUUID(),
      file,
      setNumber,
      type: kind ?? 'image',
      progress: 0,
      status: 'pending',
      previewUrl: isShown ? URL.createObjectURL(file) : undefined,
    }
    uploads.value = [...uploads.value, item]
    return item
  }

  /** Updates an item in the list; does nothing if it was removed meanwhile. */
  function replace(item: MediaUploadItem): MediaUploadItem {
    uploads.value = uploads.value.map((other) => (other.id === item.id ? item : other))
    return item
  }

  const getClientId = (): string | undefined => toValue(targetClientId) || undefined
  const requestGrant = (file: UploadGrantRequest): Promise<UploadGrant> =>
    mediaApi.getUploadUrl({
      ...file,
      category: toCategory(category, file.contentType),
      targetClientId: getClientId(),
    })

  async function storeAnew({ file, setNumber }: MediaUploadItem, following: Following) {
    if (draft) {
      const { place } = draft
      const use = { setNumber, clientId: getClientId() }
      const keeping = loadStagedFiles()
        .then(({ keepStagedFile }) => keepStagedFile(file, place, use))
        .catch(() => undefined) // the upload works without a copy on the device
      if (isStagedNativeFile(file)) await keeping
      following.signal.throwIfAborted()
    }
    return storeFile(file, { ...following, requestGrant })
  }

  async function send(given: MediaUploadItem, store = storeAnew): Promise<MediaUploadItem> {
    const { id } = given
    let item = given
    const update = (changes: Partial<MediaUploadItem>): MediaUploadItem =>
      (item = replace({ ...item, ...changes }))
    const fail = (error: string, canRetry = false): MediaUploadItem =>
      update({ status: 'error', error, canRetry })

    const controller = new AbortController()
    const signal = AbortSignal.any([controller.signal, getIdentitySignal()])
    running.set(id, controller)
    try {
      const file = isStagedNativeFile(given.file) ? given.file : await prepareMedia(given.file)
      signal.throwIfAborted()
      update({ file, status: 'uploading' })
      const onProgress = (progress: number): void => void update({ progress })
      const upload = async (): Promise<string> => {
        signal.throwIfAborted()
        const key = await store(item, { signal, onProgress })
        signal.throwIfAborted() // keeps the copy on the device for the next page
        return key
      }
      const isStaged = draft !== undefined || isStagedNativeFile(file)
      const stagedFiles = isStaged ? await loadStagedFiles().catch(() => undefined) : undefined
      const key = await (stagedFiles ? stagedFiles.uploadInTurn(file, upload) : upload())
      if (key === undefined) {
        forget(item) // the draft has it from another tab
        return item
      }
      return update({ status: 'done', progress: 100, key })
    } catch (error) {
      if (signal.aborted) return fail(createUploadCancelledError().message)
      if (error instanceof ExplainedError) return fail(error.message)
      const text = describeFailure(error)
      showApiErrorToast(error, text)
      return fail(text, true)
    } finally {
      running.delete(id)
    }
  }

  async function uploadFile(given: UploadInput, setNumber?: number): Promise<MediaUploadItem> {
    if (isDisposed) throw createUploadCancelledError()
    const file = isStagedNativeFile(given) ? { ...given, isKept: draft !== undefined } : given
    const fault = isFull() ? tooMany : findMediaFault(file, category, accept)
    const item = addItem(file, setNumber)
    if (fault) {
      void dropFile(file)
      return replace({ ...item, status: 'error', error: fault })
    }
    return send(item)
  }

  /** Restores files of an earlier page and continues their uploads. */
  async function restore({ place, has, take }: NonNullable<typeof draft>): Promise<void> {
    const { identifyFile, isUploadedElsewhere, restoreStagedFiles, resumeStagedFile } =
      await loadStagedFiles()
    const files = await restoreStagedFiles(place, has)
    if (isDisposed) return
    // Skip files that were chosen on this page while the stored ones were loading.
    const taken = uploads.value.map(({ file }) => identifyFile(file))
    const former = files.filter(({ file }) => !taken.includes(identifyFile(file)))
    await Promise.all(
      former.map(async ({ file, setNumber, upload }) => {
        if (!isStagedNativeFile(file)) countAsReady(file)
        const item = addItem(file, setNumber)
        if (!upload && !(await isUploadedElsewhere(file))) {
          const error = UPLOAD_NETWORK_ERROR_MESSAGE
          return void replace({ ...item, status: 'error', error, canRetry: true })
        }
        const stored = await (upload
          ? send(item, (_, following) => resumeStagedFile(file, upload, following))
          : send(item))
        if (stored.key) take?.(stored)
      }),
    )
  }
  if (draft) void restore(draft).catch(() => undefined) // tried again at the next visit

  /** Uploads a failed file again; it keeps its position in the list. */
  async function retryUpload(id: string): Promise<MediaUploadItem | undefined> {
    const failed = uploads.value.find((item) => item.id === id && item.canRetry)
    if (!failed) return undefined
    const { error: _, canRetry: __, ...item } = failed
    return send(replace({ ...item, status: 'pending', progress: 0 }))
  }

  async function pick(
    kind: MediaKind,
    source: CaptureSource,
    setNumber?: number,
  ): Promise<UploadInput | null> {
    if (!isNative()) return pickMediaFile(kind, allowedTypes([kind]).join(), source)
    if (isFull()) {
      toast.error(tooMany)
      return null
    }
    if (kind === 'image') {
      return capture({ source, draft: draft && { place: draft.place, setNumber } })
    }
    return (await import('./devicePickers')).pickStagedFile(kind, source)
  }

  /** Lets the user choose or record one file and uploads it. */
  async function pickAndUpload(
    kind: MediaKind,
    source: CaptureSource = 'prompt',
    setNumber?: number,
  ): Promise<MediaUploadItem[]> {
    const identity = getIdentitySignal()
    const file = await pick(kind, source, setNumber)
    if (!file) return []
    if (!isDisposed && !identity.aborted) return [await uploadFile(file, setNumber)]
    await dropFile(file)
    return []
  }

  function leave({ id, previewUrl }: MediaUploadItem): void {
    running.get(id)?.abort()
    if (previewUrl) URL.revokeObjectURL(previewUrl)
  }

  function release(item: MediaUploadItem): void {
    leave(item)
    if (item.status !== 'done') {
      void dropFile(item.file, draft !== undefined).catch(() => undefined)
    }
  }

  /** Removes an item from the list; its file stays. */
  function forget(item: MediaUploadItem): void {
    leave(item)
    uploads.value = uploads.value.filter(({ id }) => id !== item.id)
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
    uploads.value.forEach(draft ? leave : release)
    uploads.value = []
  })

  return {
    uploads,
    isUploading: computed(() =>
      uploads.value.some(({ status }) => status === 'pending' || status === 'uploading'),
    ),
    completedKeys: computed(() => uploads.value.flatMap(({ key }) => key ?? [])),
    acceptString,
    uploadFile,
    retryUpload,
    pickAndUpload,
    removeUpload,
    clearAll,
  }
}

import { computed, onScopeDispose, shallowReactive, type Ref } from 'vue'

import { ExplainedError } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { getIdentitySignal } from '@/core/identityChange'
import { ALLOWED_MEDIA_TYPES, MAX_MEDIA_BYTES, mimeBaseType } from '@/core/uploads'
import { reducePhoto } from '@/media/reducePhoto'
import { useCameraCapture } from '@/media/useCameraCapture'
import { toast } from '@/ui/toast'

/** What phones take photos in; where it can be read, it is drawn anew as JPEG. */
const PHONE_TYPES = ['image/heic', 'image/heif']

const WRONG_TYPE = 'Поддерживаются только изображения JPEG, PNG и WebP'

async function prepare(file: File): Promise<File> {
  const isPhoto = [...ALLOWED_MEDIA_TYPES.image, ...PHONE_TYPES].includes(mimeBaseType(file.type))
  if (!isPhoto) throw new ExplainedError(WRONG_TYPE)
  if (file.size <= 0) throw new ExplainedError('Нельзя загрузить пустой файл')
  const photo = await reducePhoto(file)
  if (!photo) throw new ExplainedError(WRONG_TYPE)
  if (photo.size > MAX_MEDIA_BYTES.image) {
    throw new ExplainedError('Фото слишком большое. Максимум 5 МБ.')
  }
  return photo
}

interface PosePhotosOptions {
  /** Storage keys of what has arrived, by pose. */
  stored: Readonly<Ref<ReadonlyMap<string, string>>>
  keep: (poseId: number, storageKey: string | undefined) => void
  /** Gives the storage key. */
  upload: (photo: File, signal: AbortSignal) => Promise<string>
  /** What a failure says that has no words of its own. */
  failure: string
}

/** Chosen, and not stored yet. */
interface LoosePhoto {
  file: File
  preview: string
  /** Ended once the photo is removed; null after a failure. */
  sending: AbortController | null
}

export interface PosePhoto {
  status: 'uploading' | 'failed' | 'done'
  /** None of an earlier visit. */
  preview?: string
}

/** One photo for each pose. One that has failed to arrive stays: it may be nowhere else. */
export function usePosePhotos({ stored, keep, upload, failure }: PosePhotosOptions) {
  const { capture } = useCameraCapture()
  const loose = shallowReactive(new Map<number, LoosePhoto>())
  const previews = shallowReactive(new Map<string, string>())
  /** The pose whose photo is being drawn anew. */
  const prepared = shallowReactive(new Set<number>())
  let isDisposed = false

  const isUploading = computed(
    () => prepared.size > 0 || [...loose.values()].some(({ sending }) => sending),
  )

  /** True once it is stored. */
  async function send(poseId: number, file: File, preview: string): Promise<boolean> {
    const sending = new AbortController()
    const signal = AbortSignal.any([sending.signal, getIdentitySignal()])
    loose.set(poseId, { file, preview, sending })
    try {
      const key = await upload(file, signal)
      signal.throwIfAborted()
      loose.delete(poseId)
      previews.set(key, preview)
      keep(poseId, key)
      return true
    } catch (error) {
      if (signal.aborted) return false
      loose.set(poseId, { file, preview, sending: null })
      showApiErrorToast(error, failure)
      return false
    }
  }

  /** Null when it is refused: the user knows why. */
  async function prepareFor(poseId: number, file: File): Promise<File | null> {
    prepared.add(poseId)
    try {
      return await prepare(file)
    } catch (error) {
      showApiErrorToast(error, failure)
      return null
    } finally {
      prepared.delete(poseId)
    }
  }

  async function take(poseId: number): Promise<void> {
    if (isUploading.value) return
    const identity = getIdentitySignal()
    const file = await capture({ source: 'prompt', quality: 88 })
    if (!file || identity.aborted || isUploading.value) return
    const photo = await prepareFor(poseId, file)
    if (!photo || identity.aborted || isDisposed) return
    removeLoose(poseId)
    if (await send(poseId, photo, URL.createObjectURL(photo))) toast.success('Фото загружено')
  }

  async function retry(poseId: number): Promise<boolean> {
    const photo = loose.get(poseId)
    return photo && !photo.sending ? send(poseId, photo.file, photo.preview) : false
  }

  function removeLoose(poseId: number): void {
    const photo = loose.get(poseId)
    if (!photo) return
    loose.delete(poseId)
    photo.sending?.abort()
    URL.revokeObjectURL(photo.preview)
  }

  function clear(): void {
    for (const poseId of loose.keys()) removeLoose(poseId)
    for (const preview of previews.values()) URL.revokeObjectURL(preview)
    previews.clear()
  }
  onScopeDispose(() => {
    isDisposed = true
    clear()
  })

  return {
    find(poseId: number): PosePhoto | undefined {
      const photo = loose.get(poseId)
      if (photo) return { status: photo.sending ? 'uploading' : 'failed', preview: photo.preview }
      if (prepared.has(poseId)) return { status: 'uploading' }
      const key = stored.value.get(String(poseId))
      return key === undefined ? undefined : { status: 'done', preview: previews.get(key) }
    },
    /** The poses that have one; those that are still to arrive count as there. */
    poseIds: computed(() => [
      ...new Set([...[...stored.value.keys()].map(Number), ...loose.keys()]),
    ]),
    hasLoose: computed(() => loose.size > 0),
    isUploading,
    take,
    retry,
    clear,
    /** Sends what has failed to arrive; true once all is stored. */
    async sendLoose(): Promise<boolean> {
      // oxlint-disable-next-line no-await-in-loop -- a weak connection carries one photo at a time
      for (const poseId of loose.keys()) if (!(await retry(poseId))) return false
      return true
    },
    remove(poseId: number): void {
      if (loose.has(poseId)) return removeLoose(poseId)
      const key = stored.value.get(String(poseId))
      const preview = key && previews.get(key)
      if (preview) URL.revokeObjectURL(preview)
      if (key) previews.delete(key)
      keep(poseId, undefined)
    },
  }
}

export type PosePhotos = ReturnType<typeof usePosePhotos>

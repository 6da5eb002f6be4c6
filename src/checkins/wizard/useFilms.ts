import { computed, type Ref } from 'vue'

import { getIdentitySignal } from '@/core/identityChange'
import { MediaUploadCategory, type UploadInput } from '@/core/uploads'
import type { MediaFile } from '@/media/MediaFileRow.vue'
import { pickVideoFiles, type CaptureSource } from '@/media/pickers'
import { dropFile, useMediaUpload, type MediaUploadItem } from '@/media/useMediaUpload'
import { toast } from '@/ui/toast'

const MOST_FILMS = 2
const MOST_BYTES = 100 * 1024 * 1024

interface FilmsOptions {
  /** File names of what has arrived, by storage key. */
  stored: Readonly<Ref<ReadonlyMap<string, string>>>
  keep: (storageKey: string, name: string | undefined) => void
  /** Names the draft that keeps them. */
  draftPlace?: string
}

interface Film extends MediaFile {
  id: string
  retry?: () => void
  remove: () => void
}

function isWelcome({ size }: UploadInput): boolean {
  if (size > 0 && size <= MOST_BYTES) return true
  toast.error(
    size > 0 ? 'Видео слишком большое. Максимум 100 МБ.' : 'Нельзя загрузить пустой файл.',
  )
  return false
}

/** The videos of a check-in. One that has failed to arrive stays: it may be nowhere else. */
export function useFilms({ stored, keep, draftPlace }: FilmsOptions) {
  const { uploads, isUploading, uploadFile, retryUpload, removeUpload, clearAll } = useMediaUpload({
    category: MediaUploadCategory.CheckinVideo,
    accept: ['video'],
    maxFiles: MOST_FILMS,
    draft: draftPlace
      ? { place: draftPlace, has: (key) => stored.value.has(key), take: settle }
      : undefined,
  })
  /** What is stored is known by its key, whichever visit or tab has sent it. */
  const loose = computed(() => uploads.value.filter(({ key }) => !key))
  const failed = computed(() => loose.value.filter(({ canRetry }) => canRetry))
  const isThere = ({ status, canRetry }: MediaUploadItem): boolean =>
    status !== 'error' || canRetry === true
  const count = computed(() => stored.value.size + loose.value.filter(isThere).length)

  function settle(upload: MediaUploadItem | undefined): boolean {
    if (!upload?.key) return false
    if (uploads.value.some(({ id }) => id === upload.id)) keep(upload.key, upload.file.name)
    return true
  }
  const retry = async (id: string): Promise<boolean> => settle(await retryUpload(id))

  async function add(source: CaptureSource): Promise<void> {
    const identity = getIdentitySignal()
    const files = await pickVideoFiles(source)
    const room = identity.aborted ? 0 : Math.max(0, MOST_FILMS - count.value)
    const chosen = files.slice(0, room).filter(isWelcome)
    await Promise.all(
      files.map(async (file) =>
        chosen.includes(file) ? settle(await uploadFile(file)) : dropFile(file),
      ),
    )
  }

  const films = computed<Film[]>(() => [
    ...[...stored.value].map(([key, name]): Film => {
      const upload = uploads.value.find((upload) => upload.key === key)
      return {
        id: key,
        name,
        kind: 'video',
        status: 'done',
        previewUrl: upload?.previewUrl,
        remove() {
          if (upload) removeUpload(upload.id)
          keep(key, undefined)
        },
      }
    }),
    ...loose.value.map(({ id, file, type, ...upload }): Film => ({
      ...upload,
      id,
      name: file.name,
      kind: type,
      retry: () => void retry(id),
      remove: () => removeUpload(id),
    })),
  ])

  return {
    films,
    count,
    canAdd: computed(() => count.value < MOST_FILMS),
    hasLoose: computed(() => loose.value.some(isThere)),
    isUploading,
    add,
    clear: clearAll,
    /** Sends what has failed to arrive; true once all is stored. */
    sendLoose: async (): Promise<boolean> =>
      (await Promise.all(failed.value.map(({ id }) => retry(id)))).every(Boolean),
  }
}

export type Films = ReturnType<typeof useFilms>

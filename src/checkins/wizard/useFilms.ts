import { computed, type Ref } from 'vue'

import { getIdentitySignal } from '@/core/identityChange'
import { MediaUploadCategory, type UploadInput } from '@/core/uploads'
import type { MediaFile } from '@/media/MediaFileRow.vue'
import { pickVideoFiles } from '@/media/pickers'
import { useMediaUpload, type MediaUploadItem } from '@/media/useMediaUpload'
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

function refuse({ size }: UploadInput): string | null {
  if (size <= 0) return 'Нельзя загрузить пустой файл.'
  return size > MOST_BYTES ? 'Видео слишком большое. Максимум 100 МБ.' : null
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

  async function add(): Promise<void> {
    const identity = getIdentitySignal()
    const files = await pickVideoFiles()
    if (identity.aborted) return
    const chosen = files.slice(0, Math.max(0, MOST_FILMS - count.value)).filter((file) => {
      const fault = refuse(file)
      if (fault) toast.error(fault)
      return !fault
    })
    await Promise.all(chosen.map(async (file) => settle(await uploadFile(file))))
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
    ...loose.value.map(({ id, file, type, canRetry, ...upload }): Film => ({
      ...upload,
      id,
      name: file.name,
      kind: type,
      retry: canRetry ? () => void retry(id) : undefined,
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

import { computed, type Ref } from 'vue'

import type { MediaKind, UploadInput } from '@/core/uploads'

import type { CaptureSource } from './devicePickers'
import type { MediaFile } from './MediaFileRow.vue'
import { useMediaUpload, type MediaUploadItem, type MediaUploadOptions } from './useMediaUpload'

type StoredFile = Pick<MediaFile, 'name' | 'kind'>

interface DraftMediaOptions extends Omit<MediaUploadOptions, 'draft'> {
  /** Uploaded files by storage key. */
  stored: Readonly<Ref<ReadonlyMap<string, StoredFile>>>
  keep: (storageKey: string, kind: MediaKind, name: string | undefined) => void
  /** The key of the draft that stores the files. */
  draftPlace?: string
}

export interface DraftFile extends MediaFile {
  id: string
  retry: () => void
  remove: () => void
}

const isThere = ({ status, canRetry }: MediaUploadItem): boolean =>
  status !== 'error' || canRetry === true

/** The files of a draft. A file whose upload failed stays in the list, since it may exist only here. */
export function useDraftMedia({ stored, keep, draftPlace, ...options }: DraftMediaOptions) {
  const { uploads, isUploading, uploadFile, pickAndUpload, retryUpload, removeUpload, clearAll } =
    useMediaUpload({
      ...options,
      draft: draftPlace
        ? { place: draftPlace, has: (key) => stored.value.has(key), take: settle }
        : undefined,
    })
  /** Files that aren't uploaded yet; uploaded ones are listed in `stored`. */
  const loose = computed(() => uploads.value.filter(({ key }) => !key))

  function settle(upload: MediaUploadItem | undefined): boolean {
    if (!upload?.key) return false
    const isWanted = uploads.value.some(({ id }) => id === upload.id)
    if (isWanted) keep(upload.key, upload.type, upload.file.name)
    return true
  }
  const retry = async (id: string): Promise<boolean> => settle(await retryUpload(id))

  const files = computed<DraftFile[]>(() => [
    ...[...stored.value].map(([key, file]): DraftFile => {
      const upload = uploads.value.find((upload) => upload.key === key)
      return {
        ...file,
        id: key,
        status: 'done',
        previewUrl: upload?.previewUrl,
        retry: () => undefined,
        remove() {
          if (upload) removeUpload(upload.id)
          keep(key, file.kind, undefined)
        },
      }
    }),
    ...loose.value.map(({ id, file, type, ...upload }): DraftFile => ({
      ...upload,
      id,
      name: file.name,
      kind: type,
      retry: () => void retry(id),
      remove: () => removeUpload(id),
    })),
  ])

  return {
    files,
    count: computed(() => stored.value.size + loose.value.filter(isThere).length),
    hasLoose: computed(() => loose.value.some(isThere)),
    /** Some files were refused for good, so that a retry doesn't help. */
    hasRefused: computed(() => !loose.value.every(isThere)),
    isUploading,
    upload: async (file: UploadInput): Promise<boolean> => settle(await uploadFile(file)),
    async pick(kind: MediaKind, source?: CaptureSource): Promise<void> {
      for (const upload of await pickAndUpload(kind, source)) settle(upload)
    },
    clear: clearAll,
    /** Uploads failed files again, except refused ones; resolves to false if any of them fails again. */
    async sendLoose(): Promise<boolean> {
      const failed = loose.value.filter(({ canRetry }) => canRetry)
      return (await Promise.all(failed.map(({ id }) => retry(id)))).every(Boolean)
    },
  }
}

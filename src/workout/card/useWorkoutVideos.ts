import { computed, ref } from 'vue'

import type { WorkoutAttachmentKey } from '@/domain/workout'
import type { MediaUploadItem } from '@/media/useMediaUpload'

import { useFilms } from './films'

interface WorkoutVideoOptions {
  /** Those of an earlier visit. */
  initialKeys: readonly WorkoutAttachmentKey[]
  maxFiles: number
  /** The client whose workout somebody else records. */
  clientId: string | undefined
  /** Of the draft that keeps what is entered of the exercise. */
  draftPlace: string | undefined
}

/** The videos of one exercise: those already stored, and those on their way. */
export function useWorkoutVideos(options: WorkoutVideoOptions) {
  const { initialKeys, maxFiles } = options
  const films = useFilms(options)
  const { uploads, isUploading, pickAndUpload, retryUpload, removeUpload } = films
  films.forgetHandedOn()
  const savedKeys = ref([...initialKeys])

  const keys = computed(() => [
    ...savedKeys.value,
    ...uploads.value.flatMap(({ key, file, setNumber }): WorkoutAttachmentKey[] => {
      if (!key) return []
      const stored = { storageKey: key, contentType: file.type, fileSize: file.size }
      return [setNumber ? { ...stored, setNumber } : stored]
    }),
  ])
  const count = computed(
    () => savedKeys.value.length + uploads.value.filter(({ status }) => status !== 'error').length,
  )

  const canRetry = (upload: MediaUploadItem): boolean =>
    upload.canRetry === true && count.value < maxFiles

  return {
    savedKeys,
    uploads,
    keys,
    count,
    isUploading,
    /** Without a set the video belongs to the whole exercise. */
    add: (source: 'camera' | 'gallery', setNumber?: number) =>
      pickAndUpload('video', source, setNumber),
    canRetry,
    retryUpload,
    removeUpload,
    handOn: films.handOn,
  }
}

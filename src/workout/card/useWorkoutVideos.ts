import { computed, ref } from 'vue'

import { MediaUploadCategory } from '@/core/uploads'
import type { WorkoutAttachmentKey } from '@/domain/workout'
import { useMediaUpload, type MediaUploadItem } from '@/media/useMediaUpload'

interface WorkoutVideoOptions {
  /** Those of an earlier visit. */
  initialKeys: readonly WorkoutAttachmentKey[]
  maxFiles: number
  /** The client whose workout somebody else records. */
  getClientId: () => string | undefined
}

/** The videos of one exercise: those already stored, and those on their way. */
export function useWorkoutVideos({ initialKeys, maxFiles, getClientId }: WorkoutVideoOptions) {
  const { uploads, isUploading, pickAndUpload, retryUpload, removeUpload } = useMediaUpload({
    category: MediaUploadCategory.WorkoutVideo,
    accept: ['video'],
    maxFiles,
    targetClientId: getClientId,
  })
  const savedKeys = ref([...initialKeys])
  /** By upload; a video without one belongs to the whole exercise. */
  const setNumbers = ref<Record<string, number | undefined>>({})

  const keys = computed(() => [
    ...savedKeys.value,
    ...uploads.value.flatMap(({ id, key, file }): WorkoutAttachmentKey[] => {
      if (!key) return []
      const setNumber = setNumbers.value[id]
      const stored = { storageKey: key, contentType: file.type, fileSize: file.size }
      return [setNumber ? { ...stored, setNumber } : stored]
    }),
  ])
  const count = computed(
    () => savedKeys.value.length + uploads.value.filter(({ status }) => status !== 'error').length,
  )

  async function add(source: 'camera' | 'gallery', setNumber?: number): Promise<void> {
    for (const { id } of await pickAndUpload('video', source)) setNumbers.value[id] = setNumber
  }

  /** A film from the camera may be nowhere else: it waits here until there is a connection. */
  const canRetry = (upload: MediaUploadItem): boolean =>
    upload.canRetry === true && count.value < maxFiles

  return {
    savedKeys,
    uploads,
    setNumbers,
    keys,
    count,
    isUploading,
    add,
    canRetry,
    retryUpload,
    removeUpload,
  }
}

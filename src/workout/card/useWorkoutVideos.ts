import { computed, ref } from 'vue'

import { MediaUploadCategory } from '@/core/uploads'
import type { WorkoutAttachmentKey } from '@/domain/workout'
import { useMediaUpload, type MediaUploadItem } from '@/media/useMediaUpload'

interface WorkoutVideoOptions {
  /** Videos uploaded in an earlier visit. */
  initialKeys: readonly WorkoutAttachmentKey[]
  maxFiles: number
  /** The client when a trainer records the workout. */
  getClientId: () => string | undefined
  /** The key of the exercise's draft. */
  draftPlace?: string
}

/** The videos of one exercise, uploaded and uploading. */
export function useWorkoutVideos({
  initialKeys,
  maxFiles,
  getClientId,
  draftPlace,
}: WorkoutVideoOptions) {
  const { uploads, isUploading, pickAndUpload, retryUpload, removeUpload } = useMediaUpload({
    category: MediaUploadCategory.WorkoutVideo,
    accept: ['video'],
    maxFiles,
    targetClientId: getClientId,
    draft: draftPlace
      ? {
          place: draftPlace,
          has: (key) => initialKeys.some(({ storageKey }) => storageKey === key),
        }
      : undefined,
  })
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

  /** A video isn't uploaded yet. Once the exercise is recorded, it follows. */
  const hasWaiting = computed(() =>
    uploads.value.some(
      ({ status, canRetry }) => status !== 'done' && (status !== 'error' || canRetry),
    ),
  )

  /** Whether a failed upload can be retried; not if newer videos have taken its place. */
  const canRetry = (upload: MediaUploadItem): boolean =>
    upload.canRetry === true && count.value < maxFiles

  return {
    savedKeys,
    uploads,
    keys,
    count,
    isUploading,
    hasWaiting,
    /** Without `setNumber` the video belongs to the whole exercise. */
    add: (source: 'camera' | 'gallery', setNumber?: number) =>
      pickAndUpload('video', source, setNumber),
    canRetry,
    retryUpload,
    removeUpload,
  }
}

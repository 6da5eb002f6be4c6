import { computed } from 'vue'

import { MediaUploadCategory, type MediaKind } from '@/core/uploads'

import { useMediaUpload } from './useMediaUpload'
import { useVoiceRecorder } from './useVoiceRecorder'

/** The files that go with an answer to a client. */
export function useFeedbackMedia(clientId: () => string | undefined, maxFiles: number) {
  const createList = (category: MediaUploadCategory, kind: MediaKind) =>
    useMediaUpload({ category, accept: [kind], maxFiles, targetClientId: clientId })
  const video = createList(MediaUploadCategory.FeedbackVideo, 'video')
  const audio = createList(MediaUploadCategory.FeedbackAudio, 'audio')
  const photo = createList(MediaUploadCategory.FeedbackPhoto, 'image')
  const lists = [video, audio, photo]
  const voice = useVoiceRecorder()

  return {
    video,
    audio,
    photo,
    voice,
    /** Spoken, or being spoken, and not among the files yet. */
    hasLooseVoice: computed(() => voice.state.value !== 'idle'),
    entries: computed(() =>
      lists.flatMap(({ uploads, removeUpload, retryUpload }) =>
        uploads.value.map((upload) => ({
          ...upload,
          remove: () => removeUpload(upload.id),
          retry: () => retryUpload(upload.id),
        })),
      ),
    ),
    keys: computed(() => lists.flatMap(({ completedKeys }) => completedKeys.value)),
    isUploading: computed(() => lists.some((list) => list.isUploading.value)),
    clear(): void {
      lists.forEach((list) => list.clearAll())
      voice.discard()
    },
  }
}

export type FeedbackMedia = ReturnType<typeof useFeedbackMedia>

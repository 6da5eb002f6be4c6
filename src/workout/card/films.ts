import { useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, shallowReactive, watch } from 'vue'

import { createKeeper } from '@/core/drafts'
import { isNative } from '@/core/platform'
import { registerUnsafeWork } from '@/core/unsafeWork'
import { MediaUploadCategory } from '@/core/uploads'
import type { WorkoutAttachmentKey } from '@/domain/workout'
import { useMediaUpload, type MediaUploadItem } from '@/media/useMediaUpload'

interface FilmOptions {
  maxFiles: number
  /** The client whose workout somebody else records. */
  clientId: string | undefined
  /** Of the draft that keeps what is entered of the exercise. */
  draftPlace: string | undefined
  /** Those that the draft has. */
  initialKeys: readonly WorkoutAttachmentKey[]
}

/** The exercises of which a film is only here, by the places of their drafts. */
const placesOfLooseFilms = shallowReactive(new Set<string>())

export const hasLooseFilm = (draftPlace: string | undefined): boolean =>
  draftPlace !== undefined && placesOfLooseFilms.has(draftPlace)

function createFilms({ maxFiles, clientId, draftPlace, initialKeys }: FilmOptions) {
  const media = useMediaUpload({
    category: MediaUploadCategory.WorkoutVideo,
    accept: ['video'],
    maxFiles,
    targetClientId: clientId,
    draft: draftPlace
      ? {
          place: draftPlace,
          has: (key) => initialKeys.some(({ storageKey }) => storageKey === key),
        }
      : undefined,
  })
  const { uploads, removeUpload } = media

  /** Stored, and told to whoever records the exercise. */
  const handedOn = shallowReactive(new Set<string>())
  const isHandedOn = ({ key }: MediaUploadItem): boolean => key !== undefined && handedOn.has(key)
  const isRefused = ({ status, canRetry }: MediaUploadItem): boolean =>
    status === 'error' && !canRetry
  const hasLoose = computed(() =>
    uploads.value.some((upload) => !isHandedOn(upload) && !isRefused(upload)),
  )

  onScopeDispose(registerUnsafeWork(() => hasLoose.value))
  useEventListener('beforeunload', (event) => {
    if (hasLoose.value) event.preventDefault()
  })

  return {
    ...media,
    hasLoose,
    handOn: (keys: readonly WorkoutAttachmentKey[]): void =>
      keys.forEach(({ storageKey }) => handedOn.add(storageKey)),
    /** They lie in the draft, or in the result by now. */
    forgetHandedOn: (): void =>
      uploads.value.filter(isHandedOn).forEach(({ id }) => removeUpload(id)),
  }
}

type Films = ReturnType<typeof createFilms>

function createKeptFilms(draftPlace: string, options: FilmOptions): Films {
  const films = createFilms(options)
  watch(
    films.hasLoose,
    (isLoose) =>
      isLoose ? placesOfLooseFilms.add(draftPlace) : placesOfLooseFilms.delete(draftPlace),
    { flush: 'sync' },
  )
  onScopeDispose(() => placesOfLooseFilms.delete(draftPlace))
  return films
}

const useKept = createKeeper<Films>('workout films', ({ hasLoose }) => hasLoose.value)

/**
 * The films of an exercise on their way. One from the camera may be nowhere else: it waits here for a
 * connection, also when the exercise is recorded or its page left meanwhile. A shell keeps it by itself.
 */
export function useFilms(options: FilmOptions): Films {
  const { draftPlace } = options
  if (!draftPlace || isNative()) return createFilms(options)
  return useKept(draftPlace, () => createKeptFilms(draftPlace, options))
}

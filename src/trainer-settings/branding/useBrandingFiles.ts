/*
 * Picks, prepares and uploads the files of a trainer's branding, and finds the addresses to show
 * them by. `choose` hands the new storage key to its caller and keeps the file under a local
 * address, which `findUrl` prefers to the one from the server. The end of the surrounding scope or
 * a change of identity aborts a running upload.
 */
import { computed, onScopeDispose, ref, shallowReactive } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
import { getIdentitySignal } from '@/core/identityChange'
import type { TrainerBranding } from '@/domain/trainer'
import type { PhotoSize } from '@/media/drawPhoto'
import { pickMediaFile } from '@/media/pickers'
import { POSE_PHOTO_FAULTS, preparePhoto } from '@/media/preparePhoto'
import { useCameraCapture } from '@/media/useCameraCapture'
import { useFileUpload } from '@/media/useFileUpload'
import { toast } from '@/ui/toast'

import { listAddresses } from './branding'

const LOGO_SIZE: PhotoSize = { longestSide: 512, quality: 1, isTransparent: true }

const { capture } = useCameraCapture()

/**
 * `choose` runs `pick` and then `prepare`, and uses the property's name as the kind of upload.
 * Where `success` is null, it shows no toast.
 */
const KINDS = {
  logo: {
    pick: () => capture({ source: 'prompt', quality: 95 }),
    prepare: (file: File) => preparePhoto(file, POSE_PHOTO_FAULTS, LOGO_SIZE),
    success: 'Логотип загружен',
    failure: 'Не удалось загрузить логотип',
  },
  'photo-guide-image': {
    pick: () => capture({ source: 'prompt', quality: 90 }),
    prepare: (file: File) => preparePhoto(file, POSE_PHOTO_FAULTS),
    success: null,
    failure: 'Не удалось загрузить изображение',
  },
  'photo-guide-video': {
    pick: () => pickMediaFile('video', 'video/mp4', 'gallery'),
    prepare: (file: File) => file,
    success: 'Видео загружено',
    failure: 'Не удалось загрузить видео',
  },
} as const

/** Uploads each file as soon as it is chosen. */
export function useBrandingFiles(getBranding: () => TrainerBranding) {
  /** Local addresses of the files uploaded on this page, by storage key. */
  const local = shallowReactive(new Map<string, string>())
  // Reads the branding through the getter, so that addresses signed anew are taken up.
  const stored = computed(() => listAddresses(getBranding()))
  const page = new AbortController()
  onScopeDispose(() => {
    page.abort()
    // An object URL keeps its file in memory until it is revoked.
    local.forEach((url) => URL.revokeObjectURL(url))
  })

  /** Uploads one file at a time. */
  function createUploader() {
    const { uploadFile } = useFileUpload()
    // Each uploader has its own flag: a logo can be uploaded along with a file of the guide, but a
    // picture and a video of the guide cannot overlap.
    const isUploading = ref(false)

    /** Calls `take` with the storage key. Failures are shown by a toast. */
    async function choose(kind: keyof typeof KINDS, take: (key: string) => void): Promise<void> {
      const { pick, prepare, success, failure } = KINDS[kind]
      // Taken before the picker opens, so that a file chosen under one identity is not uploaded
      // under the next.
      const ending = AbortSignal.any([page.signal, getIdentitySignal()])
      const picked = await pick()
      // Checked after the picker has closed, since the page may have ended or another upload begun
      // while it was open. The picked file is then dropped without a message.
      if (!picked || ending.aborted || isUploading.value) return
      isUploading.value = true
      try {
        const file = await prepare(picked)
        const { key } = await uploadFile(file, kind, ending)
        // Set before `take`, so that the key already has an address when the caller uses it; the
        // stored branding may not list it yet.
        local.set(key, URL.createObjectURL(file))
        take(key)
        if (success) toast.success(success)
      } catch (error) {
        // After an abort the page or the identity is gone, so the error concerns nobody.
        if (!ending.aborted) showApiErrorToast(error, failure)
      } finally {
        isUploading.value = false
      }
    }
    return { isUploading, choose }
  }

  return {
    logo: createUploader(),
    guide: createUploader(),
    findUrl: (key: string | null): string | null =>
      (key && (local.get(key) ?? stored.value.get(key))) || null,
  }
}

export type BrandingFiles = ReturnType<typeof useBrandingFiles>

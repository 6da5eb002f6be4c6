/*
 * Checks an image, asks for an upload grant and uploads the file, then returns its storage key;
 * saving that key in the profile is left to the caller.
 */
import { onScopeDispose, readonly, ref } from 'vue'

import {
  assertRequestIdentity,
  captureRequestIdentity,
  type CapturedRequestIdentity,
} from '@/identity/requestIdentity'
import { findImageFault, uploadImage } from '@/media/images'

import { requestMyUploadGrant } from './api'

const FAULTS = {
  wrongType: 'Поддерживаются только изображения JPEG, PNG и WebP',
  empty: 'Нельзя загрузить пустой файл',
  tooLarge: 'Файл слишком большой. Максимум 5 МБ.',
}

/** Puts a new photo into the object storage, and gives that up when its page is left. */
export function useClientAvatarUpload() {
  const isUploading = ref(false)
  // One controller serves all uploads of this scope.
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort())

  async function uploadFile(
    file: File,
    identity: CapturedRequestIdentity = captureRequestIdentity(),
  ): Promise<{ key: string }> {
    isUploading.value = true
    try {
      // Comes before any work on the file, so that nothing is uploaded under a changed identity.
      assertRequestIdentity(identity)
      const fault = await findImageFault(file, FAULTS)
      if (fault) throw new Error(fault)
      const key = await uploadImage(file, {
        identity,
        signal: leaving.signal,
        requestGrant: (image) => requestMyUploadGrant({ fileName: file.name, ...image }),
      })
      return { key }
    } finally {
      // Also reached when a check or the upload throws, so the flag cannot stay set.
      isUploading.value = false
    }
  }

  return { uploadFile, isUploading: readonly(isUploading) }
}

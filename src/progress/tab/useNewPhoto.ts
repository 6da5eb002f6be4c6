import { computed, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
import { getIdentitySignal } from '@/core/identityChange'
import { registerUnsafeWork } from '@/core/unsafeWork'
import type { NewProgressPhoto } from '@/domain/progress'
import { POSE_PHOTO_FAULTS, preparePhoto } from '@/media/preparePhoto'
import { useCameraCapture } from '@/media/useCameraCapture'
import { useFileUpload } from '@/media/useFileUpload'

import { useUploadProgressPhoto } from '../queries'

interface ChosenPhoto {
  file: File
  preview: string
  /** Set after the upload, so that a retry of saving doesn't upload the file again. */
  storageKey?: string
}

/** The photo chosen in a dialog. It is discarded when the dialog is closed. */
export function useNewPhoto(open: Readonly<Ref<boolean>>, clientId: string) {
  const { capture } = useCameraCapture()
  const { uploadFile } = useFileUpload({ targetClientId: clientId })
  const { mutateAsync: save } = useUploadProgressPhoto()
  const photo = shallowRef<ChosenPhoto>()
  const isBusy = ref(false)
  let visit = new AbortController()

  function forget(): void {
    visit.abort()
    visit = new AbortController()
    if (photo.value) URL.revokeObjectURL(photo.value.preview)
    photo.value = undefined
    isBusy.value = false
  }
  watch(open, forget)
  onScopeDispose(forget)
  onScopeDispose(registerUnsafeWork(() => photo.value !== undefined || isBusy.value))

  /**
   * Runs a step that is aborted when the dialog is closed or the user signs out; later errors are ignored.
   */
  async function work(step: (signal: AbortSignal) => Promise<void>, failure: () => string) {
    const signal = AbortSignal.any([visit.signal, getIdentitySignal()])
    isBusy.value = true
    try {
      await step(signal)
    } catch (error) {
      if (!signal.aborted) showApiErrorToast(error, failure())
    } finally {
      if (!signal.aborted) isBusy.value = false
    }
  }

  /**
   * Doesn't block the dialog while the file picker is open, since some browsers don't report its closing.
   */
  async function choose(): Promise<void> {
    const ending = AbortSignal.any([visit.signal, getIdentitySignal()])
    const taken = await capture({ source: 'prompt', quality: 85 })
    if (!taken || ending.aborted || isBusy.value) return
    await work(
      async (signal) => {
        const file = await preparePhoto(taken, POSE_PHOTO_FAULTS)
        if (signal.aborted) return
        if (photo.value) URL.revokeObjectURL(photo.value.preview)
        photo.value = { file, preview: URL.createObjectURL(file) }
      },
      () => 'Не удалось открыть камеру или галерею',
    )
  }

  const send = (details: Omit<NewProgressPhoto, 'url'>, onSaved: () => void): Promise<void> =>
    work(
      async (signal) => {
        const chosen = photo.value
        if (!chosen) return
        chosen.storageKey ??= (await uploadFile(chosen.file, 'progress-photo', signal)).key
        signal.throwIfAborted()
        await save({ ...details, url: chosen.storageKey })
        if (!signal.aborted) onSaved()
      },
      () => (photo.value?.storageKey ? 'Не удалось сохранить фото' : 'Не удалось загрузить фото'),
    )

  return { preview: computed(() => photo.value?.preview), isBusy, choose, send }
}

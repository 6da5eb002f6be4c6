import { until } from '@vueuse/core'
import { computed, onScopeDispose, shallowReactive, type Ref } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
import { getIdentitySignal } from '@/core/identityChange'

import type { ImageFaultTexts } from './images'
import { preparePhoto } from './preparePhoto'
import { useCameraCapture } from './useCameraCapture'

export interface PhotoSlotsOptions {
  /** Storage keys of uploaded photos by slot. */
  stored: Readonly<Ref<ReadonlyMap<string, string>>>
  keep: (slot: number, storageKey: string | undefined) => void
  /** Resolves to the storage key. */
  upload: (photo: File, signal: AbortSignal, slot: number) => Promise<string>
  texts: ImageFaultTexts & { /** The default error message. */ failure: string }
  onTaken?: () => void
  /** The key of the draft; with it, photos not uploaded yet are kept after the page is closed. */
  draftPlace?: string
}

/** A chosen photo that isn't uploaded yet. */
interface LoosePhoto {
  file: File
  preview: string
  /** Cancels the running upload; null after a failure. */
  sending: AbortController | null
}

export interface SlotPhoto {
  status: 'uploading' | 'failed' | 'done'
  /** An object URL; missing for photos of an earlier visit. */
  preview?: string
}

const loadStagedFiles = () => import('./stagedFiles')

/**
 * One photo for each slot, such as a pose. A photo whose upload failed stays in its slot, since it may
 * exist only here.
 */
export function usePhotoSlots({
  stored,
  keep,
  upload,
  texts,
  onTaken,
  draftPlace,
}: PhotoSlotsOptions) {
  const { capture } = useCameraCapture()
  const loose = shallowReactive(new Map<number, LoosePhoto>())
  const previews = shallowReactive(new Map<string, string>())
  /** Slots whose photo is being scaled down. */
  const prepared = shallowReactive(new Set<number>())
  let isDisposed = false

  const isUploading = computed(
    () => prepared.size > 0 || [...loose.values()].some(({ sending }) => sending),
  )

  const place = draftPlace && `${draftPlace}:photos`
  /**
   * Changes the photos' copies on the device. Errors are ignored: photos are then only lost with the page.
   */
  function onDevice(act: (files: Awaited<ReturnType<typeof loadStagedFiles>>) => unknown): void {
    if (place)
      loadStagedFiles()
        .then(act)
        .catch(() => undefined)
  }
  if (place) {
    onDevice(async ({ isUploadedElsewhere, restoreStagedFiles }) => {
      for (const { file, setNumber: slot } of await restoreStagedFiles(place, () => false)) {
        if (isDisposed || !(file instanceof File) || slot === undefined || loose.has(slot)) continue
        const preview = URL.createObjectURL(file)
        loose.set(slot, { file, preview, sending: null })
        // oxlint-disable-next-line no-await-in-loop -- answered at once
        const isRunning = await isUploadedElsewhere(file)
        if (isRunning && loose.get(slot)?.file === file) void send(slot, file, preview)
      }
    })
  }

  /** Resolves to true when the photo is uploaded. */
  async function send(slot: number, file: File, preview: string): Promise<boolean> {
    const sending = new AbortController()
    const signal = AbortSignal.any([sending.signal, getIdentitySignal()])
    loose.set(slot, { file, preview, sending })
    try {
      const stagedFiles = place ? await loadStagedFiles().catch(() => undefined) : undefined
      const store = async (): Promise<string> => {
        signal.throwIfAborted()
        const key = await upload(file, signal, slot)
        signal.throwIfAborted()
        return key
      }
      const key = await (stagedFiles ? stagedFiles.uploadInTurn(file, store) : store())
      signal.throwIfAborted()
      loose.delete(slot)
      if (key === undefined) {
        URL.revokeObjectURL(preview)
        return stored.value.has(String(slot)) // another tab has uploaded or removed the photo
      }
      previews.set(key, preview)
      keep(slot, key)
      return true
    } catch (error) {
      if (signal.aborted) return false
      loose.set(slot, { file, preview, sending: null })
      showApiErrorToast(error, texts.failure)
      return false
    }
  }

  /** Replaces the slot's photo and uploads the new one. */
  function sendNew(slot: number, photo: File): Promise<boolean> {
    removeLoose(slot)
    if (place) {
      onDevice(({ keepStagedFile }) => keepStagedFile(photo, place, { setNumber: slot }))
    }
    return send(slot, photo, URL.createObjectURL(photo))
  }

  async function take(slot: number): Promise<void> {
    if (isUploading.value) return
    const identity = getIdentitySignal()
    const file = await capture({
      source: 'prompt',
      quality: 88,
      draft: place ? { place, setNumber: slot } : undefined,
    })
    if (!file || identity.aborted || isUploading.value) return
    let sending: Promise<boolean> | undefined
    prepared.add(slot)
    try {
      const photo = await preparePhoto(file, texts)
      const isWanted = prepared.has(slot) && !identity.aborted && !isDisposed
      if (isWanted) sending = sendNew(slot, photo)
    } catch (error) {
      showApiErrorToast(error, texts.failure)
    } finally {
      prepared.delete(slot) // from now on `loose` has the photo
    }
    if (await sending) onTaken?.()
  }

  async function retry(slot: number): Promise<boolean> {
    const photo = loose.get(slot)
    return photo && !photo.sending ? send(slot, photo.file, photo.preview) : false
  }

  function leave({ sending, preview }: LoosePhoto): void {
    sending?.abort()
    URL.revokeObjectURL(preview)
  }

  function removeLoose(slot: number): void {
    const photo = loose.get(slot)
    if (!photo) return
    loose.delete(slot)
    leave(photo)
    onDevice(({ dropStagedFile }) => dropStagedFile(photo.file))
  }

  function clear(): void {
    prepared.clear()
    for (const slot of loose.keys()) removeLoose(slot)
    forgetPreviews()
  }

  function forgetPreviews(): void {
    for (const preview of previews.values()) URL.revokeObjectURL(preview)
    previews.clear()
  }
  onScopeDispose(() => {
    isDisposed = true
    loose.forEach(leave)
    loose.clear()
    forgetPreviews()
  })

  return {
    find(slot: number): SlotPhoto | undefined {
      const photo = loose.get(slot)
      if (photo) return { status: photo.sending ? 'uploading' : 'failed', preview: photo.preview }
      if (prepared.has(slot)) return { status: 'uploading' }
      const key = stored.value.get(String(slot))
      return key === undefined ? undefined : { status: 'done', preview: previews.get(key) }
    },
    /** Slots with a photo, uploaded or not. */
    takenSlots: computed(() => [
      ...new Set([...[...stored.value.keys()].map(Number), ...loose.keys(), ...prepared]),
    ]),
    hasLoose: computed(() => loose.size + prepared.size > 0),
    isUploading,
    take,
    retry,
    clear,
    /** Waits for running uploads and retries failed ones; resolves to true if all photos are stored. */
    async sendLoose(): Promise<boolean> {
      await until(isUploading).toBe(false)
      // oxlint-disable-next-line no-await-in-loop -- one upload at a time for weak connections
      for (const slot of loose.keys()) if (!(await retry(slot))) return false
      return true
    },
    remove(slot: number): void {
      prepared.delete(slot)
      if (loose.has(slot)) return removeLoose(slot)
      const key = stored.value.get(String(slot))
      const preview = key && previews.get(key)
      if (preview) URL.revokeObjectURL(preview)
      if (key) previews.delete(key)
      keep(slot, undefined)
    },
  }
}

export type PhotoSlots = ReturnType<typeof usePhotoSlots>

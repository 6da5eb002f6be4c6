import type { RestoredListenerEvent } from '@capacitor/app'

import { parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'
import { toast } from '@/ui/toast'

const KEY = 'palvano.native.awaitedPhoto'
const TAKE_AGAIN =
  'Телефон закрыл приложение, пока была открыта камера, и фото не сохранилось. Сделайте его ещё раз.'

/** The draft into which a photo goes, and the slot there. */
export interface AwaitingDraft {
  place: string
  setNumber?: number
}

const toMimeType = (format: string): string =>
  format === 'png' || format === 'webp' ? `image/${format}` : 'image/jpeg'

export function toFile({
  base64String,
  format = 'jpg',
}: {
  base64String?: string
  format?: string
}): File | null {
  if (!base64String) return null
  const bytes = Uint8Array.from(atob(base64String), (letter) => letter.charCodeAt(0))
  return new File([bytes], `photo-${Date.now()}.${format}`, { type: toMimeType(format) })
}

export const awaitPhoto = (draft: AwaitingDraft | undefined): void =>
  void deviceValues.write(KEY, JSON.stringify(draft ?? {}))

export const forgetAwaited = (): void => deviceValues.remove(KEY)

let keeping: Promise<unknown> = Promise.resolve()

/** Resolves when a photo from before the start is on the device. */
export const whenPhotoIsKept = (): Promise<unknown> => keeping

/**
 * Android may end the application behind the camera. The photo then comes with the next start, and goes to the
 * draft for which it was taken.
 */
export function receivePhoto(
  { pluginId, success, data }: RestoredListenerEvent,
  keep: (photo: File, draft: AwaitingDraft) => Promise<void>,
): void {
  if (pluginId !== 'Camera') return
  const awaiting = parseRecord(deviceValues.read(KEY))
  forgetAwaited()
  const photo = success ? toFile(data ?? {}) : null
  if (!photo || !awaiting) return
  const { place, setNumber } = awaiting
  if (typeof place !== 'string') return void toast.info(TAKE_AGAIN)
  const draft = { place, ...(typeof setNumber === 'number' && { setNumber }) }
  keeping = keep(photo, draft).catch(() => toast.info(TAKE_AGAIN))
}

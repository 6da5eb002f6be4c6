import { getNativeMedia } from '@/core/nativeMedia'
import type { MediaKind, StagedFile } from '@/core/uploads'
import { toast } from '@/ui/toast'

const LONGEST_FILM = 120
const LONGEST_SIDE = 2048

const SOURCES = { camera: 'CAMERA', gallery: 'PHOTOS', prompt: 'PROMPT' } as const

/** With "prompt" the device asks for the source. */
export type CaptureSource = keyof typeof SOURCES

/** Resolves to null when the user cancels (without a message) or on an error (with one). */
async function ask<Choice>(choosing: Promise<Choice>): Promise<Choice | null> {
  try {
    return await choosing
  } catch (error) {
    const text = error instanceof Error ? error.message : ''
    if (/cancell?ed/i.test(text)) return null
    toast.error(
      /denied|permission/i.test(text)
        ? 'Palvano нужен доступ к камере и фото. Откройте настройки приложения и разрешите доступ.'
        : 'Не удалось получить файл. Попробуйте ещё раз.',
    )
    return null
  }
}

/** Picks a video or audio file. Its content stays in the native shell, which uploads it. */
export async function pickStagedFile(
  kind: MediaKind,
  source: CaptureSource,
): Promise<StagedFile | null> {
  const { media } = getNativeMedia()
  const pick = () => {
    if (kind === 'audio') return media.pickFile({ types: ['audio/*'] })
    if (source !== 'camera') return media.pickVideo()
    return media.captureVideo({ maxDurationSeconds: LONGEST_FILM })
  }
  const choice = await ask(pick())
  if (!choice || 'cancelled' in choice) return null
  const { stagedId, name, size, mimeType: type } = choice
  return { stagedId, name, size, type, isKept: false }
}

const toMimeType = (format: string): string =>
  format === 'png' || format === 'webp' ? `image/${format}` : 'image/jpeg'

export async function takePhoto(source: CaptureSource, quality: number): Promise<File | null> {
  const photo = await ask(
    getNativeMedia().camera.getPhoto({
      quality,
      allowEditing: false,
      resultType: 'base64',
      source: SOURCES[source],
      saveToGallery: false,
      correctOrientation: true,
      width: LONGEST_SIDE,
      height: LONGEST_SIDE,
      promptLabelHeader: 'Фото',
      promptLabelCancel: 'Отмена',
      promptLabelPhoto: 'Галерея',
      promptLabelPicture: 'Камера',
    }),
  )
  if (!photo?.base64String) return null
  const { base64String, format = 'jpg' } = photo
  const bytes = Uint8Array.from(atob(base64String), (letter) => letter.charCodeAt(0))
  return new File([bytes], `photo-${Date.now()}.${format}`, { type: toMimeType(format) })
}

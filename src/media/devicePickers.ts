import { getNativeMedia } from '@/core/nativeMedia'
import type { MediaKind, StagedFile } from '@/core/uploads'
import { toast } from '@/ui/toast'

import { awaitPhoto, forgetAwaited, toFile, type AwaitingDraft } from './restoredPhoto'

const LONGEST_FILM = 120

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

/** For photos taken by the native camera; chosen files aren't changed. */
export interface PhotoOptions {
  /** JPEG quality in percent. */
  quality?: number
  /** Pixels. */
  longestSide?: number
  /** The draft for which a photo is taken; without one, the photo is lost if the system ends the page. */
  draft?: AwaitingDraft
}

export async function takePhoto(
  source: CaptureSource,
  { quality = 90, longestSide = 2048, draft }: PhotoOptions,
): Promise<File | null> {
  awaitPhoto(draft)
  const photo = await ask(
    getNativeMedia().camera.getPhoto({
      quality,
      allowEditing: false,
      resultType: 'base64',
      source: SOURCES[source],
      saveToGallery: false,
      correctOrientation: true,
      width: longestSide,
      height: longestSide,
      promptLabelHeader: 'Фото',
      promptLabelCancel: 'Отмена',
      promptLabelPhoto: 'Галерея',
      promptLabelPicture: 'Камера',
    }),
  )
  forgetAwaited()
  return photo && toFile(photo)
}

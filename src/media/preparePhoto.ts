import { ExplainedError } from '@/core/errors'
import { ALLOWED_MEDIA_TYPES, MAX_MEDIA_BYTES, mimeBaseType } from '@/core/uploads'

import type { PhotoSize } from './drawPhoto'
import type { ImageFaultTexts } from './images'
import { UNREADABLE } from './mediaRules'
import { reducePhoto } from './reducePhoto'

/** What phones take photos in; where it can be read, it is drawn anew as JPEG. */
const PHONE_TYPES = ['image/heic', 'image/heif']

export const POSE_PHOTO_FAULTS: ImageFaultTexts = {
  wrongType: 'Поддерживаются только изображения JPEG, PNG и WebP',
  empty: 'Нельзя загрузить пустой файл',
  tooLarge: 'Фото слишком большое. Максимум 5 МБ.',
}

/** Deleted since it was chosen, or left in a cloud. */
const canRead = (file: File): Promise<boolean> =>
  file
    .slice(0, 1)
    .arrayBuffer()
    .then(
      () => true,
      () => false,
    )

/** Those that are sent another time stay the same file. */
const ready = new WeakSet<File>()

/** An earlier page has prepared it. */
export const countAsReady = (file: File): void => void ready.add(file)

/** Small enough to be sent; fails with the reason in the words of its screen. */
export async function preparePhoto(
  file: File,
  texts: ImageFaultTexts,
  size?: PhotoSize,
): Promise<File> {
  if (ready.has(file)) return file
  const isPhoto = [...ALLOWED_MEDIA_TYPES.image, ...PHONE_TYPES].includes(mimeBaseType(file.type))
  if (!isPhoto) throw new ExplainedError(texts.wrongType)
  if (file.size <= 0) throw new ExplainedError(texts.empty)
  const photo = await reducePhoto(file, size)
  if (!photo) throw new ExplainedError((await canRead(file)) ? texts.wrongType : UNREADABLE)
  if (photo.size > MAX_MEDIA_BYTES.image) throw new ExplainedError(texts.tooLarge)
  ready.add(photo)
  return photo
}

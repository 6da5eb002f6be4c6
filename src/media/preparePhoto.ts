import { ExplainedError } from '@/core/errors'
import { ALLOWED_MEDIA_TYPES, MAX_MEDIA_BYTES, mimeBaseType } from '@/core/uploads'

import type { PhotoSize } from './drawPhoto'
import type { ImageFaultTexts } from './images'
import { UNREADABLE } from './mediaRules'
import { reducePhoto } from './reducePhoto'

/** Photo formats of phones. Converted to JPEG if the browser can decode them. */
const PHONE_TYPES = ['image/heic', 'image/heif']

export const POSE_PHOTO_FAULTS: ImageFaultTexts = {
  wrongType: 'Поддерживаются только изображения JPEG, PNG и WebP',
  empty: 'Нельзя загрузить пустой файл',
  tooLarge: 'Фото слишком большое. Максимум 5 МБ.',
}

/** False for files that were deleted after the choice or exist only in a cloud. */
const canRead = (file: File): Promise<boolean> =>
  file
    .slice(0, 1)
    .arrayBuffer()
    .then(
      () => true,
      () => false,
    )

/** Photos already prepared: a retry uploads the same file without another conversion. */
const ready = new WeakSet<File>()

/** Marks a photo restored from the device as already scaled down. */
export const countAsReady = (file: File): void => void ready.add(file)

/** Scales a photo down for the upload; rejects with one of the given texts if that isn't possible. */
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

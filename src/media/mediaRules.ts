import {
  ALLOWED_MEDIA_TYPES,
  MAX_MEDIA_BYTES,
  mediaKindFromMime,
  mimeBaseType,
  type MediaKind,
  type MediaUploadCategory,
} from '@/core/uploads'

const MEBIBYTE = 1024 * 1024

/** Size limits of categories that override those of the file's kind. */
const CATEGORY_LIMITS: Partial<Record<MediaUploadCategory, number>> = {
  'exercise-video': 200 * MEBIBYTE,
}

export const WRONG_FORMAT = 'Неподдерживаемый формат файла'
export const UNREADABLE = 'Не удалось прочитать файл'

export const allowedTypes = (kinds: readonly MediaKind[]): string[] =>
  kinds.flatMap((kind) => ALLOWED_MEDIA_TYPES[kind])

/** One category for all files, or one for each kind. */
export type MediaCategories = MediaUploadCategory | Readonly<Record<MediaKind, MediaUploadCategory>>

export function toCategory(category: MediaCategories, type: string): MediaUploadCategory {
  if (typeof category === 'string') return category
  return category[mediaKindFromMime(mimeBaseType(type)) ?? 'image']
}

/** Why a file is refused because of its type or size; null if it is valid. */
export function findMediaFault(
  file: Pick<File, 'size' | 'type'>,
  category: MediaCategories,
  accept: readonly MediaKind[],
): string | null {
  const type = mimeBaseType(file.type)
  const kind = mediaKindFromMime(type)
  if (!kind) return 'Неподдерживаемый тип файла'
  if (!accept.includes(kind)) return 'Этот тип файла не разрешён'
  if (!allowedTypes(accept).includes(type)) return WRONG_FORMAT
  if (file.size <= 0) return 'Нельзя загрузить пустой файл'
  if (kind === 'image') return null // photos are scaled down before the upload
  const limit = CATEGORY_LIMITS[toCategory(category, type)] ?? MAX_MEDIA_BYTES[kind]
  if (file.size <= limit) return null
  return `Файл слишком большой (макс. ${Math.round(limit / MEBIBYTE)} МБ)`
}

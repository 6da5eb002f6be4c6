import { getIdentitySignal } from '@/core/identityChange'
import {
  ALLOWED_MEDIA_TYPES,
  hasMediaContent,
  MAX_MEDIA_BYTES,
  mimeBaseType,
  type UploadGrant,
  type UploadGrantRequest,
} from '@/core/uploads'

import { storeFile } from './storeFile'

export interface ImageFaultTexts {
  wrongType: string
  empty: string
  tooLarge: string
}

/** Why a picture is refused, in the given texts; null if it is valid. */
export async function findImageFault(file: File, texts: ImageFaultTexts): Promise<string | null> {
  if (!ALLOWED_MEDIA_TYPES.image.includes(mimeBaseType(file.type))) return texts.wrongType
  if (file.size <= 0) return texts.empty
  if (file.size > MAX_MEDIA_BYTES.image) return texts.tooLarge
  return (await hasMediaContent(file)) ? null : texts.wrongType
}

interface ImageUpload {
  requestGrant: (file: UploadGrantRequest) => Promise<UploadGrant>
  signal?: AbortSignal
}

/** Uploads a picture and resolves to its storage key, for requests that contain the key. */
export const uploadImage = (
  file: File,
  { requestGrant, signal = new AbortController().signal }: ImageUpload,
): Promise<string> =>
  storeFile(file, { requestGrant, signal: AbortSignal.any([signal, getIdentitySignal()]) })

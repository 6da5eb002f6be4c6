import { getIdentitySignal } from '@/core/identityChange'
import {
  ALLOWED_MEDIA_TYPES,
  assertFormGrant,
  hasMediaContent,
  MAX_MEDIA_BYTES,
  mimeBaseType,
  uploadToGrant,
  type UploadGrant,
} from '@/core/uploads'

export interface ImageFaultTexts {
  wrongType: string
  empty: string
  tooLarge: string
}

/** Why a picture is refused, in the words of its screen. */
export async function findImageFault(file: File, texts: ImageFaultTexts): Promise<string | null> {
  if (!ALLOWED_MEDIA_TYPES.image.includes(mimeBaseType(file.type))) return texts.wrongType
  if (file.size <= 0) return texts.empty
  if (file.size > MAX_MEDIA_BYTES.image) return texts.tooLarge
  return (await hasMediaContent(file)) ? null : texts.wrongType
}

interface ImageUpload {
  requestGrant: (file: { contentType: string; sizeBytes: number }) => Promise<UploadGrant>
  signal?: AbortSignal
}

/** Puts one picture into the object storage and returns its key. */
export async function uploadImage(
  file: File,
  { requestGrant, signal = new AbortController().signal }: ImageUpload,
): Promise<string> {
  const ending = AbortSignal.any([signal, getIdentitySignal()])
  const contentType = mimeBaseType(file.type)
  const grant = await requestGrant({ contentType, sizeBytes: file.size })
  ending.throwIfAborted()
  assertFormGrant(grant)
  const { uploadUrl: url, method, fields, key } = grant
  await uploadToGrant(file, { url, method, fields, contentType, signal: ending })
  ending.throwIfAborted()
  return key
}

import { ExplainedError } from '@/core/errors'
import { hasMediaContent, mediaKindFromMime, mimeBaseType } from '@/core/uploads'

import { UNREADABLE, WRONG_FORMAT } from './mediaRules'
import { POSE_PHOTO_FAULTS, preparePhoto } from './preparePhoto'

/** Converts a chosen file to the one to upload; rejects with an explanation if it can't be read. */
export async function prepareMedia(file: File): Promise<File> {
  if (mediaKindFromMime(mimeBaseType(file.type)) === 'image') {
    return preparePhoto(file, { ...POSE_PHOTO_FAULTS, wrongType: WRONG_FORMAT })
  }
  const isTrue = await hasMediaContent(file).catch(() => {
    throw new ExplainedError(UNREADABLE) // moved or deleted after it was chosen
  })
  if (!isTrue) throw new ExplainedError(WRONG_FORMAT)
  return file
}

import { ExplainedError } from '@/core/errors'
import { hasMediaContent, mediaKindFromMime, mimeBaseType } from '@/core/uploads'

import { UNREADABLE, WRONG_FORMAT } from './mediaRules'
import { POSE_PHOTO_FAULTS, preparePhoto } from './preparePhoto'

/** A chosen file as it is sent; fails with the reason why it can't be. */
export async function prepareMedia(file: File): Promise<File> {
  if (mediaKindFromMime(mimeBaseType(file.type)) === 'image') {
    return preparePhoto(file, { ...POSE_PHOTO_FAULTS, wrongType: WRONG_FORMAT })
  }
  const isTrue = await hasMediaContent(file).catch(() => {
    throw new ExplainedError(UNREADABLE) // moved or deleted since it was chosen
  })
  if (!isTrue) throw new ExplainedError(WRONG_FORMAT)
  return file
}

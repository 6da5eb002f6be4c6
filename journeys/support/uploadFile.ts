/*
 * Uploads in two steps: the API first grants an address, form fields and a key for the announced
 * file, and then the bytes are posted directly to that address.
 */
import type { UploadCategory } from '../../service/storage/rules'
import { readBody } from './answers'
import type { Session } from './session'

interface Grant {
  uploadUrl: string
  fields: Record<string, string>
  key: string
}

const TYPES: Partial<Record<UploadCategory, string>> = {
  'workout-video': 'video/mp4',
  'checkin-video': 'video/mp4',
  'exercise-video': 'video/mp4',
}

const TRAINERS_OWN: readonly UploadCategory[] = ['avatar', 'logo', 'photo-guide-image']

/** Uploads some bytes for a record, as the application does. Resolves to their storage key. */
export async function uploadFile(
  session: Session,
  category: UploadCategory,
  targetClientId?: string,
): Promise<string> {
  // Categories missing from the table are announced as PNG images, so a new video category needs
  // an entry there.
  const contentType = TYPES[category] ?? 'image/png'
  const path = TRAINERS_OWN.includes(category) ? 'trainers/me/upload-grant' : 'media/upload-grant'
  // Nine is the length of `123456789`, the content sent below, so change both together.
  const file = { fileName: 'a', contentType, sizeBytes: 9 }
  const { uploadUrl, fields, key } = await readBody<Grant>(
    session.post(path, { ...file, category, targetClientId }),
  )
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) form.append(name, value)
  form.append('file', new File(['123456789'], 'a', { type: contentType }))
  await fetch(uploadUrl, { method: 'POST', body: form })
  return key
}

/*
 * Prepares a photo of a label and delivers it in three steps: its size and hash are exchanged for
 * a grant, the file is uploaded with that grant, and the slot is committed. A file changed between
 * these steps would no longer match its hash.
 */
import type { LabelSlot } from '@/domain/labelScan'
import { reducePhoto } from '@/media/reducePhoto'
import { uploadWithRetry } from '@/media/uploadWithRetry'

import { foodScannerApi } from './foodScannerApi'

const MOST_BYTES = 3 * 1024 * 1024
const SIZE = { longestSide: 2400, shortestSide: 64, quality: 0.84 }

/** Makes the photo smaller. The same file is then checked, shown and sent. */
export async function preparePhoto(file: File, slot: LabelSlot): Promise<File> {
  // A file that is no image becomes null and fails with the same error as one still above 3 MiB
  // after reduction.
  const photo = file.type.startsWith('image/') ? await reducePhoto(file, SIZE) : null
  if (!photo || photo.size > MOST_BYTES) throw new Error('This photo can not be sent')
  return new File([photo], `${slot}.jpg`, { type: photo.type })
}

async function digest(file: File): Promise<string> {
  const bytes = new Uint8Array(await crypto.subtle.digest('SHA-256', await file.arrayBuffer()))
  // Without the padding, a byte such as 10 would give "a" instead of "0a" and the hash would be
  // too short.
  return [...bytes].map((byte) => byte.toString(16).padStart(2, '0')).join('')
}

interface Evidence {
  sessionId: string
  slot: LabelSlot
  photo: File
  signal: AbortSignal
}

/** The service accepts only the photo whose size and hash were announced. */
export async function sendEvidence({ sessionId, slot, photo, signal }: Evidence): Promise<void> {
  const { type: contentType, size: sizeBytes } = photo
  const sha256 = await digest(photo)
  // Hashing and the service's requests don't take the signal, so it is checked after each of them.
  // An aborted scan thus doesn't go on to its next step.
  signal.throwIfAborted()
  const grant = await foodScannerApi.grantEvidence(sessionId, {
    slot,
    contentType,
    sizeBytes,
    sha256,
  })
  await uploadWithRetry(photo, { grant, contentType, signal, onProgress: () => undefined })
  signal.throwIfAborted()
  await foodScannerApi.commitEvidence(sessionId, slot)
  signal.throwIfAborted()
}

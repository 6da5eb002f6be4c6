import { isNative } from '@/core/platform'
import { ALLOWED_MEDIA_TYPES, type MediaKind, type UploadInput } from '@/core/uploads'

import type { CaptureSource } from './devicePickers'

interface PickerOptions {
  withCamera?: boolean
  multiple?: boolean
}

function pickFiles(accept: string, { withCamera, multiple = false }: PickerOptions) {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = accept
  input.multiple = multiple
  input.hidden = true
  if (withCamera) input.setAttribute('capture', 'environment')
  document.body.append(input)

  const listening = new AbortController()
  const { signal } = listening
  // Don't treat the page's focus as a cancellation: a large photo may arrive long after it.
  return new Promise<File[]>((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]), { signal })
    input.addEventListener('cancel', () => resolve([]), { signal })
    input.click()
  }).finally(() => {
    listening.abort()
    input.remove()
  })
}

const pickFile = async (accept: string, withCamera: boolean): Promise<File | null> =>
  (await pickFiles(accept, { withCamera }))[0] ?? null

export function pickImageFile(source: CaptureSource): Promise<File | null> {
  return pickFile('image/*', source === 'camera')
}

/** Browsers allow several files and offer the camera themselves; native shells return one file. */
export async function pickVideoFiles(source: CaptureSource): Promise<UploadInput[]> {
  if (!isNative()) return pickFiles(ALLOWED_MEDIA_TYPES.video.join(), { multiple: true })
  const { pickStagedFile } = await import('./devicePickers')
  return [(await pickStagedFile('video', source)) ?? []].flat()
}

/** Without `accept`, any file of the kind can be chosen. */
export function pickMediaFile(
  kind: MediaKind,
  accept: string,
  source: CaptureSource = 'prompt',
): Promise<File | null> {
  return pickFile(accept || `${kind}/*`, source === 'camera' && kind !== 'audio')
}

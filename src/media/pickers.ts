import { isNative } from '@/core/platform'
import { ALLOWED_MEDIA_TYPES, type MediaKind, type UploadInput } from '@/core/uploads'

/** "prompt" lets the device ask. */
export type CaptureSource = 'camera' | 'gallery' | 'prompt'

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
  // Nothing else ends the wait: a large photo comes long after the page has the focus back.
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

/** A browser gives several at once, and offers its camera by itself. */
export async function pickVideoFiles(source: CaptureSource): Promise<UploadInput[]> {
  if (!isNative()) return pickFiles(ALLOWED_MEDIA_TYPES.video.join(), { multiple: true })
  const { pickStagedFile } = await import('./devicePickers')
  return [(await pickStagedFile('video', source)) ?? []].flat()
}

/** Without a list of accepted types any file of the kind can be chosen. */
export function pickMediaFile(
  kind: MediaKind,
  accept: string,
  source: CaptureSource = 'prompt',
): Promise<File | null> {
  return pickFile(accept || `${kind}/*`, source === 'camera' && kind !== 'audio')
}

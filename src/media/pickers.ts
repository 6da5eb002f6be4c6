import type { MediaKind } from '@/core/uploads'

/** "prompt" lets the device ask. */
export type CaptureSource = 'camera' | 'gallery' | 'prompt'

function pickFile(accept: string, withCamera: boolean): Promise<File | null> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = accept
  input.hidden = true
  if (withCamera) input.setAttribute('capture', 'environment')
  document.body.append(input)

  const listening = new AbortController()
  const { signal } = listening
  // Nothing else ends the wait: a large photo comes long after the page has the focus back.
  return new Promise<File | null>((resolve) => {
    input.addEventListener('change', () => resolve(input.files?.[0] ?? null), { signal })
    input.addEventListener('cancel', () => resolve(null), { signal })
    input.click()
  }).finally(() => {
    listening.abort()
    input.remove()
  })
}

export function pickImageFile(source: CaptureSource): Promise<File | null> {
  return pickFile('image/*', source === 'camera')
}

/** Without a list of accepted types any file of the kind can be chosen. */
export function pickMediaFile(
  kind: MediaKind,
  accept: string,
  source: CaptureSource = 'prompt',
): Promise<File | null> {
  return pickFile(accept || `${kind}/*`, source === 'camera' && kind !== 'audio')
}

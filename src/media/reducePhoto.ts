import { withTimeout } from '@/core/timeout'

import { drawPhoto, type PhotoSize } from './drawPhoto'

const SCRIPT_TIME = 5000
const USUAL_SIZE: PhotoSize = { longestSide: 2048, quality: 0.88 }

/** Draws on a canvas element, for browsers without OffscreenCanvas. */
const drawHere = (file: File, size: PhotoSize): Promise<Blob | null> =>
  drawPhoto(file, size, (width, height) =>
    Object.assign(document.createElement('canvas'), { width, height }),
  )

/** Draws in a worker: scaling a photo of 12 megapixels would block the page for half a second. */
async function drawAside(file: File, size: PhotoSize): Promise<Blob | null> {
  const worker = new Worker(new URL('./photoWorker.ts', import.meta.url), { type: 'module' })
  const hear = (): Promise<unknown> =>
    new Promise((resolve, reject) => {
      worker.addEventListener('message', ({ data }) => resolve(data), { once: true })
      worker.addEventListener('error', reject, { once: true })
    })
  try {
    await withTimeout(hear(), SCRIPT_TIME, 'The script for photos did not come')
    const drawing = hear()
    // oxlint-disable-next-line unicorn/require-post-message-target-origin -- workers have no such parameter
    worker.postMessage({ file, size })
    const photo = await drawing
    return photo instanceof Blob ? photo : null
  } finally {
    worker.terminate() // frees the memory of the full-size picture
  }
}

/**
 * Redraws a photo in a smaller size, which also removes metadata such as the location. Null if the browser
 * can't decode the file.
 */
export async function reducePhoto(file: File, size = USUAL_SIZE): Promise<File | null> {
  const drawWithoutHelp = () => drawHere(file, size)
  const photo = await ('OffscreenCanvas' in window
    ? drawAside(file, size).catch(drawWithoutHelp) // the worker's script may fail to load
    : drawWithoutHelp())
  if (!photo) return null
  const ending = photo.type === 'image/png' ? 'png' : 'jpg'
  return new File([photo], `${file.name.replace(/\.\w+$/, '')}.${ending}`, { type: photo.type })
}

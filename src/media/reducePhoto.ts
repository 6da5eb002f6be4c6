import { drawPhoto, type PhotoSize } from './drawPhoto'

const USUAL_SIZE: PhotoSize = { longestSide: 2048, quality: 0.88 }

/** Older browsers have no canvas outside of the page. */
const drawHere = (file: File, size: PhotoSize): Promise<Blob | null> =>
  drawPhoto(file, size, (width, height) =>
    Object.assign(document.createElement('canvas'), { width, height }),
  )

/** Twelve million points would hold up the page for half a second. */
function drawAside(file: File, size: PhotoSize): Promise<Blob | null> {
  const worker = new Worker(new URL('./photoWorker.ts', import.meta.url), { type: 'module' })
  return new Promise<Blob | null>((resolve) => {
    worker.addEventListener('message', ({ data }: MessageEvent<Blob | null>) => resolve(data))
    // Its script has a file of its own, which a lost connection keeps away.
    worker.addEventListener('error', () => resolve(drawHere(file, size)))
    // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a worker has none
    worker.postMessage({ file, size })
  }).finally(() => worker.terminate()) // and with it the picture in full size
}

/**
 * The photo drawn anew, small enough to be sent, and without what its file tells of place and device.
 * Null for what is no picture to this browser.
 */
export async function reducePhoto(file: File, size = USUAL_SIZE): Promise<File | null> {
  const photo = await ('OffscreenCanvas' in window ? drawAside(file, size) : drawHere(file, size))
  if (!photo) return null
  const ending = photo.type === 'image/png' ? 'png' : 'jpg'
  return new File([photo], `${file.name.replace(/\.\w+$/, '')}.${ending}`, { type: photo.type })
}

import { drawPhoto } from './drawPhoto'

self.addEventListener('message', async ({ data: file }: MessageEvent<File>) => {
  const draw = drawPhoto(file, (width, height) => new OffscreenCanvas(width, height))
  const photo = await draw.catch(() => null)
  // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a worker has none
  self.postMessage(photo)
})

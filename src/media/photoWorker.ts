import { drawPhoto, type PhotoSize } from './drawPhoto'

type Task = MessageEvent<{ file: File; size: PhotoSize }>

self.addEventListener('message', async ({ data: { file, size } }: Task) => {
  const draw = drawPhoto(file, size, (width, height) => new OffscreenCanvas(width, height))
  const photo = await draw.catch(() => null)
  // oxlint-disable-next-line unicorn/require-post-message-target-origin -- workers have no such parameter
  self.postMessage(photo)
})
// oxlint-disable-next-line unicorn/require-post-message-target-origin -- workers have no such parameter
self.postMessage('ready')

import { drawPhoto } from './drawPhoto'

self.addEventListener('message', async ({ data: file }: MessageEvent<File>) => {
  const draw = drawPhoto(file, (width, height) => new OffscreenCanvas(width, height))
  self.postMessage(await draw.catch(() => null))
})

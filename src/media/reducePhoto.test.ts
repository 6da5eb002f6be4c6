/*
 * Checks the size, name, type and content of reduced photos by decoding them again. Photos and a
 * logo are drawn on a canvas in the test itself, so their dimensions and pixels are known. One
 * test replaces the Worker to reach the fallback that draws on the page.
 */
import { expect, test, vi } from 'vitest'

import { createFile } from '@/testing/fakeStorage'

import { reducePhoto } from './reducePhoto'

const PLACE = 'GPS 55.7558 37.6173'

/** Creates a photo with a metadata comment, like the location that phones store. */
async function takePhoto(width: number, height: number): Promise<File> {
  const canvas = new OffscreenCanvas(width, height)
  canvas.getContext('2d')?.fillRect(0, 0, width / 2, height)
  const photo = await canvas.convertToBlob({ type: 'image/jpeg' })
  const note = new TextEncoder().encode(PLACE)
  // A JPEG comment segment: its marker, then a length of two bytes that counts itself. The text
  // has 19 characters, so the length is 21; with the high byte fixed at 0, the text can't exceed
  // 253 bytes.
  const comment = new Uint8Array([0xff, 0xfe, 0, note.length + 2, ...note])
  // The comment goes directly after the two bytes that start every JPEG, and the rest follows
  // unchanged.
  const content = [photo.slice(0, 2), comment, photo.slice(2)]
  return new File(content, 'IMG_2417.HEIC.jpeg', { type: photo.type })
}

// The longest side is limited to 2048: 4000 × 3000 is scaled by 0.512 to 2048 × 1536, while 640 ×
// 480 isn't enlarged.
test.each([
  [4000, 3000, 2048, 1536],
  [1000, 4096, 500, 2048],
  [640, 480, 640, 480],
])('%i × %i becomes %i × %i, and tells nothing of the place', async (width, height, ...size) => {
  const photo = await takePhoto(width, height)
  expect(await photo.text()).toContain(PLACE)
  const reduced = await reducePhoto(photo)
  if (!reduced) throw new Error('The photo was not read')
  const picture = await createImageBitmap(reduced)
  expect([picture.width, picture.height]).toEqual(size)
  expect([reduced.name, reduced.type]).toEqual(['IMG_2417.HEIC.jpg', 'image/jpeg'])
  expect(await reduced.text()).not.toContain(PLACE)
})

test('a logo shows the page through it', async () => {
  const canvas = new OffscreenCanvas(1600, 800)
  canvas.getContext('2d')?.fillRect(0, 0, 800, 800)
  const logo = new File([await canvas.convertToBlob()], 'logo.webp', { type: 'image/png' })
  const reduced = await reducePhoto(logo, { longestSide: 512, quality: 1, isTransparent: true })
  if (!reduced) throw new Error('The logo was not read')
  const context = new OffscreenCanvas(512, 256).getContext('2d')
  context?.drawImage(await createImageBitmap(reduced), 0, 0)
  // The fourth byte of a pixel is its opacity. The logo shrinks to 512 × 256 with its left half
  // filled, so x = 10 is opaque and x = 500 is transparent.
  const opacityAt = (x: number) => context?.getImageData(x, 128, 1, 1).data[3]
  expect([opacityAt(10), opacityAt(500)]).toEqual([255, 0])
  expect([reduced.name, reduced.type]).toEqual(['logo.png', 'image/png'])
})

test.each(['fails', 'hangs'])('a photo is drawn also where the script for it %s', async (fate) => {
  class MissingWorker extends EventTarget {
    constructor() {
      super()
      // Sent in a microtask, because the listeners are added after the constructor returns. In the
      // other case nothing is sent, and the limit of five seconds has to end the wait.
      if (fate === 'fails') queueMicrotask(() => this.dispatchEvent(new Event('error')))
    }
    terminate = () => undefined
  }
  const photo = await takePhoto(30, 40)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.stubGlobal('Worker', MissingWorker)
  const reducing = reducePhoto(photo)
  await vi.advanceTimersByTimeAsync(10_000)
  expect((await reducing)?.type).toBe('image/jpeg')
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('what is no picture is none', async () => {
  expect(await reducePhoto(createFile('1.jpg', 'image/jpeg', 'text'))).toBeNull()
})

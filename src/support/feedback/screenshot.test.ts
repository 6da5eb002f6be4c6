import { expect, test } from 'vitest'

import { prepareScreenshot } from './screenshot'

test.each([
  [1080, 12_000, 1080, 12_000], // of a whole page, with small text
  [8000, 6000, 4619, 3464],
])('a picture of %i × %i pixels is sent with %i × %i', async (width, height, ...size) => {
  const canvas = new OffscreenCanvas(width, height)
  canvas.getContext('2d')?.fillRect(0, 0, 10, 10)
  const sent = await prepareScreenshot(
    new File([await canvas.convertToBlob()], '1.png', { type: 'image/png' }),
  )
  const picture = await createImageBitmap(sent)
  expect([picture.width, picture.height]).toEqual(size)
})

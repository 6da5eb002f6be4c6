/*
 * Checks with generated pictures that a screenshot keeps as many pixels as allowed and stays
 * within the file size limit.
 */
import { expect, test } from 'vitest'

import { findImageFault } from '@/media/images'

import { prepareScreenshot, SCREENSHOT_FAULTS } from './screenshot'

// The first has 12.96 million pixels and stays as it is. The second has 48 million, three times
// the 16 million allowed, so each side is divided by √3: 8000 becomes 4619.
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

test('a picture that was small enough when it was chosen is so when it is sent', async () => {
  const noise = new ImageData(3400, 2700)
  // Random colours compress badly, which makes the file large; every fourth value is the opacity
  // and stays full.
  noise.data.forEach(
    (_, index) => (noise.data[index] = index % 4 === 3 ? 255 : Math.random() * 256),
  )
  const canvas = new OffscreenCanvas(noise.width, noise.height)
  canvas.getContext('2d')?.putImageData(noise, 0, 0)
  const content = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.7 })
  const chosen = new File([content], '1.jpg', { type: content.type })
  expect(await findImageFault(chosen, SCREENSHOT_FAULTS)).toBeNull()
  expect(await findImageFault(await prepareScreenshot(chosen), SCREENSHOT_FAULTS)).toBeNull()
})

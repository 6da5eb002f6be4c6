/*
 * Checks the arithmetic and wording behind the collage: which part of a photo a crop shows, how
 * far a crop may go, how weeks are counted, and where a long pose name is cut.
 */
import { expect, test } from 'vitest'

import { computeCollageCrop, DEFAULT_CROP, limitCrop } from './crop'
import { describeWeeks, shortenText } from './drawCollage'

const frame = { width: 500, height: 900 }

// The photo's height is the limit: min(3000 / 500, 4000 / 900) = 4.44 image pixels per frame
// pixel. So 2222 of 3000 columns show, 778 are left to move through, and a centred crop starts at
// 389.
test.each([
  [{}, [389, 0, 2222, 4000]],
  [{ offsetX: -1 }, [0, 0, 2222, 4000]],
  [{ offsetX: 1, offsetY: 1 }, [778, 0, 2222, 4000]],
  [{ scale: 2 }, [944, 1000, 1111, 2000]],
  [{ scale: 2, offsetY: 1 }, [944, 2000, 1111, 2000]],
])('of a photo framed with %o shows %o', (crop, part) => {
  const image = { width: 3000, height: 4000 }
  const { x, y, width, height } = computeCollageCrop(image, frame, { ...DEFAULT_CROP, ...crop })
  expect([x, y, width, height].map(Math.round)).toEqual(part)
})

test('a photo can neither leave its frame nor be smaller than it', () => {
  expect(limitCrop({ scale: 3.1, offsetX: 1.2, offsetY: -7 })).toEqual({
    scale: 3,
    offsetX: 1,
    offsetY: -1,
  })
  expect(limitCrop({ scale: 0.9, offsetX: 0, offsetY: 0 }).scale).toBe(1)
})

// Weeks are rounded, not cut: 60 days are 8.57 weeks and become 9. Three days backwards round to
// -0, which must appear without a sign.
test.each([
  ['2024-01-01', '2024-03-01', '9 НЕДЕЛЬ'],
  ['2024-01-01', '2024-01-22', '3 НЕДЕЛИ'],
  ['2024-01-01', '2024-01-11', '1 НЕДЕЛЯ'],
  ['2024-01-01', '2024-01-01', '0 НЕДЕЛЬ'],
  ['2024-01-04', '2024-01-01', '0 НЕДЕЛЬ'],
  ['2024-03-01', '2024-01-01', '-9 НЕДЕЛЬ'],
])('from %s to %s: %s', (before, after, weeks) => {
  expect(describeWeeks({ before, after })).toBe(weeks)
})

test('a long name of a pose ends where its line does', () => {
  const context = document.createElement('canvas').getContext('2d')
  if (!context) throw new Error('No canvas')
  context.font = '20px monospace'
  const width = context.measureText('0123456789').width
  expect(shortenText(context, 'СПЕРЕДИ', width)).toBe('СПЕРЕДИ')
  // Ten characters fit. Cut to nine, the text ends in a space, which is trimmed before the
  // ellipsis is added.
  expect(shortenText(context, 'НА ОДНОЙ НОГЕ', width)).toBe('НА ОДНОЙ…')
})

/*
 * Tests the way from a picture to a classified code, and the resizing of photos before they are
 * sent. Codes are drawn on a canvas and saved as JPEG files, so real decoders read them; this
 * needs a browser's canvas and image functions.
 */
import { expect, test } from 'vitest'

import { drawBarcode } from '@/testing/drawBarcode'

import { classifyBarcodePhoto } from './barcodePhoto'
import { preparePhoto } from './evidence'
import { parseScannedGtin } from './scannedCode'

const PRODUCT = { kind: 'product', gtin: '4601234567893' }
/**
 * Counts as a payment because it starts with 000201 and contains 29 followed by two digits, here
 * 2937.
 */
const PAYMENT = '00020101021129370016A000000677010111011300668123456785802TH53037646304ABCD'

async function photograph(picture: HTMLCanvasElement): Promise<File> {
  const photo = await new Promise<Blob | null>((resolve) => picture.toBlob(resolve, 'image/jpeg'))
  if (!photo) throw new Error('No photo')
  return new File([photo], 'IMG_1.jpg', { type: photo.type })
}

// The link holds 14 digits, and its leading zero is dropped, so it gives the same product as the
// EAN-13. Unknown text is non_product_qr only in a QR code; in Code 128 it is invalid.
test.each([
  ['EAN13', '4601234567893', PRODUCT],
  ['QRCode', 'https://id.example/01/04601234567893/10/A1', PRODUCT],
  ['QRCode', PAYMENT, { kind: 'promptpay' }],
  ['QRCode', 'https://example.org/menu', { kind: 'non_product_qr' }],
  ['Code128', 'PARTY-17', { kind: 'invalid' }],
] as const)('a photo of %s "%s"', async (format, text, code) => {
  const photo = await photograph(await drawBarcode(text, format))
  expect(await classifyBarcodePhoto(photo)).toEqual(code)
})

test('a payment is found beside the code of a product', async () => {
  const both = await drawBarcode('4601234567893')
  const payment = await drawBarcode(PAYMENT, 'QRCode')
  // Copies a square of 280 pixels with the payment code into the product's picture, so that one
  // photo holds both.
  both.getContext('2d')?.drawImage(payment, 500, 220, 280, 280, 40, 220, 280, 280)
  expect(await classifyBarcodePhoto(await photograph(both))).toEqual({ kind: 'promptpay' })
})

test('a photo without any code may be sent', async () => {
  const wall = Object.assign(document.createElement('canvas'), { width: 300, height: 200 })
  expect(await classifyBarcodePhoto(await photograph(wall))).toEqual({ kind: 'invalid' })
})

// A 14-digit code keeps a first digit other than zero. The last two rows fail on the check digit:
// 4601234 has the weighted sum 40 and would need 0, not 5.
test.each([
  [']E04601234567893', '4601234567893'],
  ['(01) 04601234567893(17)270101', '4601234567893'],
  ['\u001D0104601234567893215abc\u001D93dGVz', '4601234567893'],
  ['https://id.example/?a=1&01=04601234567893&b=2', '4601234567893'],
  ['14601234567890', '14601234567890'],
  ['https://id.example/01/04601234567890/', null],
  ['46012345', null],
])('%s has the product %s', (text, gtin) => {
  expect(parseScannedGtin(text)).toBe(gtin)
})

// 4000 is reduced to 2400, a factor of 0.6, which makes 3000 into 1800. In the small photo only
// the height grows, from 40 to 64; the width stays 100.
test.each([
  [3000, 4000, 1800, 2400],
  [100, 40, 100, 64],
])('a photo of %i × %i is sent with %i × %i', async (width, height, ...size) => {
  const taken = Object.assign(document.createElement('canvas'), { width, height })
  const photo = await preparePhoto(await photograph(taken), 'front')
  const picture = await createImageBitmap(photo)
  expect([photo.name, picture.width, picture.height]).toEqual(['front.jpg', ...size])
})

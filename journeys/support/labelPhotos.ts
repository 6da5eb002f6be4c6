import type { FoodValues, QuantityUnit } from '@/domain/food'

import { writeBarcode } from './barcodeWriter'

/** What a file field takes, and the service as a photo. */
export interface Photo {
  name: string
  mimeType: string
  buffer: Buffer
}

/** What is printed on a sample label; whatever is left out can't be read. */
export interface PrintedLabel {
  name?: string
  brand?: string
  macrosPer100?: FoodValues
  quantityUnit?: QuantityUnit
  servingAmount?: number
  netAmount?: number
}

async function photograph(text: string, format: 'EAN13' | 'QRCode'): Promise<Photo> {
  const { image, error } = await writeBarcode(text, { format, scale: 6 })
  if (!image) throw new Error(error)
  const buffer = Buffer.from(await image.arrayBuffer())
  return { name: `${format}.png`, mimeType: 'image/png', buffer }
}

/** The bars of a product's code, all 13 digits of it. */
export const barcodePhoto = (code: string): Promise<Photo> => photograph(code, 'EAN13')

/** Any other square code, such as that of a payment or of a web site. */
export const qrPhoto = (text: string): Promise<Photo> => photograph(text, 'QRCode')

/** The table on the back, as far as it can be read. */
export const tablePhoto = (label: PrintedLabel): Promise<Photo> => qrPhoto(JSON.stringify(label))

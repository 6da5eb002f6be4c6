import type { FoodValues, QuantityUnit } from '@/domain/food'

import { writeBarcode } from './barcodeWriter'

/** A photo, for file fields and for uploads. */
export interface Photo {
  name: string
  mimeType: string
  buffer: Buffer
}

/** The values on a sample label. Missing ones count as unreadable. */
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

/** A photo of a barcode with 13 digits. */
export const barcodePhoto = (code: string): Promise<Photo> => photograph(code, 'EAN13')

/** A photo of a QR code. */
export const qrPhoto = (text: string): Promise<Photo> => photograph(text, 'QRCode')

/**
 * A photo of a QR code with the label's values, which the local service reads instead of a printed table.
 */
export const tablePhoto = (label: PrintedLabel): Promise<Photo> => qrPhoto(JSON.stringify(label))

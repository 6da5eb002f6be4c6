import { isValidGtin } from '@/domain/gtin'

export type ScannedCode =
  | { kind: 'product'; gtin: string }
  | { kind: 'promptpay' | 'non_product_qr' | 'invalid' }

/** Some scanners put a symbology identifier, such as "]E0", before the text. */
const SYMBOLOGY = /^\][a-z\d]{2}/i

/** Square codes on packages hold several fields. Field 01 is the product's code. */
const FIELDS = [
  /\(01\)\s*(\d{14})/g,
  // oxlint-disable-next-line no-control-regex -- separates the fields
  /(?<=^|\u001D)01(\d{14})/g,
  /\/01\/(\d{14})(?=[/?#]|$)/g,
  /[?&]01=(\d{14})(?=&|$)/g,
]

export function parseScannedGtin(text: string): string | null {
  const content = text.trim().replace(SYMBOLOGY, '')
  const fields = FIELDS.flatMap((field) => [...content.matchAll(field)].map(([, code]) => code))
  const gtin = [content.replaceAll(/\s/g, ''), ...fields].find((code) => code && isValidGtin(code))
  // Packages print 13 digits; square codes add a leading zero.
  return gtin?.replace(/^0(?=\d{13}$)/, '') ?? null
}

const isPayment = (text: string): boolean => text.startsWith('000201') && /(29|30)\d{2}/.test(text)

export function classifyScannedCode(text: string, format: string): ScannedCode {
  const gtin = parseScannedGtin(text)
  if (gtin) return { kind: 'product', gtin }
  if (!/qr/i.test(format)) return { kind: 'invalid' }
  return { kind: isPayment(text.replaceAll(/\s/g, '')) ? 'promptpay' : 'non_product_qr' }
}

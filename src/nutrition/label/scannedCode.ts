import { isValidGtin } from '@/domain/gtin'

export type ScannedCode =
  | { kind: 'product'; gtin: string }
  | { kind: 'promptpay' | 'non_product_qr' | 'invalid' }

/** What scanners put before the text to name the kind of code. */
const SYMBOLOGY = /^\][a-z\d]{2}/i

/** Where a text of several fields has the product's code, as in the small square codes on packages. */
const FIELDS = [
  /\(01\)\s*(\d{14})/g,
  // oxlint-disable-next-line no-control-regex -- fields end with this character
  /(?<=^|\u001D)01(\d{14})/g,
  /\/01\/(\d{14})(?=[/?#]|$)/g,
  /[?&]01=(\d{14})(?=&|$)/g,
]

export function parseScannedGtin(text: string): string | null {
  const content = text.trim().replace(SYMBOLOGY, '')
  const fields = FIELDS.flatMap((field) => [...content.matchAll(field)].map(([, code]) => code))
  const gtin = [content.replaceAll(/\s/g, ''), ...fields].find((code) => code && isValidGtin(code))
  // A package says 13 digits where the longest form begins with a zero.
  return gtin?.replace(/^0(?=\d{13}$)/, '') ?? null
}

const isPayment = (text: string): boolean => text.startsWith('000201') && /(29|30)\d{2}/.test(text)

export function classifyScannedCode(text: string, format: string): ScannedCode {
  const gtin = parseScannedGtin(text)
  if (gtin) return { kind: 'product', gtin }
  if (!/qr/i.test(format)) return { kind: 'invalid' }
  return { kind: isPayment(text.replaceAll(/\s/g, '')) ? 'promptpay' : 'non_product_qr' }
}

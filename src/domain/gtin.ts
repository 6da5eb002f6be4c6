const LENGTHS = [8, 12, 13, 14]

/** The last digit of a product's code follows from the others, which are weighted from the right. */
function hasCheckDigit(code: string): boolean {
  const [check, ...others] = [...code].map(Number).toReversed()
  const sum = others.reduce((total, digit, place) => total + digit * (place % 2 === 0 ? 3 : 1), 0)
  return check === (10 - (sum % 10)) % 10
}

/** Whether a text is the number under a product's barcode. */
export const isValidGtin = (text: string): boolean =>
  /^\d+$/.test(text) && LENGTHS.includes(text.length) && hasCheckDigit(text)

/** Removes the blanks and hyphens that people type between groups of digits. */
export const normalizeGtin = (text: string): string => text.replaceAll(/[\s-]/g, '')

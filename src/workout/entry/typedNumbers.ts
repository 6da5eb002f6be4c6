const finiteOrNull = (number: number): number | null => (Number.isFinite(number) ? number : null)

/** "7,5" and "7.5" are one number; null without a number at the start. */
export function parseDecimalInput(text: string | null | undefined): number | null {
  return finiteOrNull(Number.parseFloat((text ?? '').trim().replace(',', '.')))
}

/** Only the digits before a comma count. */
export function parseWholeInput(text: string): number | null {
  return finiteOrNull(Number.parseInt(text, 10))
}

/**
 * Rounds a figure as it is written, with halves away from zero, as `Intl` does: 0.15 is 0.2 with one decimal.
 * `toFixed` goes by the binary fraction, which is a little smaller.
 */
export function round(value: number, digits: number): number {
  const size = Math.abs(value)
  if (size < 1e-6) return 0 // written with an exponent
  const rounded = Number(`${Math.round(Number(`${size}e${digits}`))}e-${digits}`)
  return value < 0 && rounded > 0 ? -rounded : rounded
}

/** "0.2", "8.0": with a decimal point and all decimals. */
export const writeRounded = (value: number, digits = 1): string =>
  round(value, digits).toFixed(digits)

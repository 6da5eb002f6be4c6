/** The range within which the service accepts a figure. */
export interface FigureLimits {
  min: number
  max: number
  isWhole?: boolean
  /** The message under the field. */
  text: string
}

/** Why the service would refuse a figure. Null is valid: the figure isn't given. */
export function findLimitFault(
  { min, max, isWhole, text }: FigureLimits,
  figure: number | null,
): string | undefined {
  if (figure === null) return undefined
  if (isWhole && !Number.isInteger(figure)) return 'Введите целое число'
  return figure >= min && figure <= max ? undefined : text
}

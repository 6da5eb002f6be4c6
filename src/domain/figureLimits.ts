/** What a figure can be; any other is a slip of the finger, and the service refuses it. */
export interface FigureLimits {
  min: number
  max: number
  isWhole?: boolean
  /** In words, as a field says them. */
  text: string
}

/** Why the service would refuse a figure. None is fine: not everything is measured. */
export function findLimitFault(
  { min, max, isWhole, text }: FigureLimits,
  figure: number | null,
): string | undefined {
  if (figure === null) return undefined
  if (isWhole && !Number.isInteger(figure)) return 'Введите целое число'
  return figure >= min && figure <= max ? undefined : text
}

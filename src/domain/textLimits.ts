import { formatNumber } from '@/core/format'

/**
 * For fields without `maxlength`, which would silently cut off the end of a pasted text: the person shortens
 * it instead.
 */
export const findLengthFault = (text: string, longest: number): string | undefined =>
  text.length > longest
    ? `Слишком длинный текст: ${formatNumber(text.length)} из ${formatNumber(longest)} символов.`
    : undefined

export const OTHER_REASON = 'Другое'

export const REASONS = ['Занято', 'Нет оборудования', 'Боль или дискомфорт', OTHER_REASON]

/** Empty when no valid reason is given; "Другое" needs a comment. */
export function describeReason(chosen: string, comment: string): string {
  if (chosen !== OTHER_REASON) return chosen
  const text = comment.trim()
  return text && `${OTHER_REASON}: ${text}`
}

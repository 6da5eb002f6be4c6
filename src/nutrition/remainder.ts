import { formatNumber } from '@/core/format'

/** How far the calories of a day are from its target. */
export function describeRemainder(total: number, target: number): string {
  const left = Math.round(target - total)
  if (left === 0) return 'Цель достигнута'
  return left > 0
    ? `Осталось ${formatNumber(left)} ккал`
    : `Выше цели на ${formatNumber(-left)} ккал`
}

import { daysBetween, formatLocalDate, monthsBetween } from './dates'
import { formatPluralCount } from './format'

type Forms = [one: string, few: string, many: string]

const CLOCK_STEPS: { below: number; seconds: number; forms: Forms }[] = [
  { below: 60, seconds: 1, forms: ['секунду', 'секунды', 'секунд'] },
  { below: 3600, seconds: 60, forms: ['минуту', 'минуты', 'минут'] },
  { below: 86_400, seconds: 3600, forms: ['час', 'часа', 'часов'] },
]

const NEAR_DAYS = new Map([
  [-2, 'позавчера'],
  [-1, 'вчера'],
  [0, 'сегодня'],
  [1, 'завтра'],
  [2, 'послезавтра'],
])

const addDirection = (count: number, forms: Forms): string => {
  const span = formatPluralCount(Math.abs(count), ...forms)
  return count < 0 ? `${span} назад` : `через ${span}`
}

/**
 * "вчера", "3 недели назад", by calendar days; empty for an unreadable time. Formatted without `Intl`, whose
 * first relative time would block a phone's start page for 50 ms.
 */
export function formatRelativeTime(time: Date | string | number, now = Date.now()): string {
  const moment = new Date(time)
  if (Number.isNaN(moment.getTime())) return ''
  const seconds = Math.round((moment.getTime() - now) / 1000)
  if (seconds >= 0 && seconds < 3600) return 'сейчас' // the device's clock may be slow
  const step = CLOCK_STEPS.find(({ below }) => Math.abs(seconds) < below)
  if (step) return addDirection(Math.round(seconds / step.seconds), step.forms)

  const [today, date] = [formatLocalDate(new Date(now)), formatLocalDate(moment)]
  const days = daysBetween(today, date)
  if (Math.abs(days) < 7) return NEAR_DAYS.get(days) ?? addDirection(days, ['день', 'дня', 'дней'])
  const months = monthsBetween(today, date)
  // Not "на прошлой неделе", which is wrong for a Sunday eight days ago.
  if (months === 0) return addDirection(Math.round(days / 7), ['неделю', 'недели', 'недель'])
  if (Math.abs(months) < 12) return addDirection(months, ['месяц', 'месяца', 'месяцев'])
  return addDirection(Math.trunc(months / 12), ['год', 'года', 'лет'])
}

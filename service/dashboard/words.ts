/**
 * Words numbers and counted nouns in Russian, with one plural rule set and one number format
 * shared by all calls.
 */
const pluralRules = new Intl.PluralRules('ru')
const numbers = new Intl.NumberFormat('ru', { maximumFractionDigits: 1 })

export const formatNumber = (value: number): string => numbers.format(value)

/** "1 тренировка", "3 тренировки", "5 тренировок". */
export function count(amount: number, one: string, few: string, many: string): string {
  // 21 selects "one", 3 selects "few"; 11 selects "many" and fractions "other", which both fall
  // back to the last form.
  const forms: Partial<Record<Intl.LDMLPluralRule, string>> = { one, few }
  return `${amount} ${forms[pluralRules.select(amount)] ?? many}`
}

export const countDays = (days: number): string => count(days, 'день', 'дня', 'дней')
export const countTimes = (times: number): string => count(times, 'раз', 'раза', 'раз')

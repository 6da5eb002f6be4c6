const SECONDS = /^с(ек|екунд[аы]?)?$/
const MINUTES = /^м(ин|инут[аы]?)?$/

/** Units that people may type after a number, with their factor to the field's own unit. */
const UNITS = {
  кг: [[/^(кг|kg)$/, 1]],
  г: [
    [/^г(р|рамм[а-я]*)?$/, 1],
    [/^кг$/, 1000],
  ],
  мл: [
    [/^мл$/, 1],
    [/^л(итр[а-я]*)?$/, 1000],
  ],
  м: [
    [/^м(етра?|етров)?$/, 1],
    [/^км$/, 1000],
  ],
  см: [[/^см$/, 1]],
  раз: [[/^(раза?|повт[а-я]*)$/, 1]],
  'уд/мин': [[/^уд(\/мин)?$/, 1]],
  недель: [[/^нед[а-я]*$/, 1]],
  шагов: [[/^шаг[а-я]*$/, 1]],
  сек: [
    [SECONDS, 1],
    [MINUTES, 60],
  ],
  мин: [
    [SECONDS, 1 / 60],
    [MINUTES, 1],
  ],
} satisfies Record<string, [RegExp, number][]>

export type Unit = keyof typeof UNITS

const NUMBER = /^([+-]?(?:\d+\.?\d*|\.\d+))\s*(.*?)\.?$/
/** "2:30", "2 мин 30 с", "1м 30с". */
const MINUTES_AND_SECONDS = /^(\d+)\s*(?::|м(?:ин)?\.?)\s*([0-5]?\d)\s*(?:с(?:ек)?\.?)?$/

const clean = (typed: string): string =>
  typed
    .trim()
    .toLowerCase()
    .replaceAll(',', '.')
    .replaceAll(/[−–]/g, '-')
    .replaceAll(/(\d)\s(?=\d{3}(?!\d))/g, '$1')

/**
 * What a person means by what they typed: "62,5", "80 кг", "1 200" or, as a time, "2:30". Null for
 * an empty field, undefined for a text that can't be read; the two must not be taken for one another.
 */
export function readNumber(typed: string, unit?: Unit): number | null | undefined {
  const text = clean(typed)
  if (text === '') return null

  const time = MINUTES_AND_SECONDS.exec(text)
  if (time && unit === 'сек') return Number(time[1]) * 60 + Number(time[2])
  if (time && unit === 'мин') return Number(time[1]) + Number(time[2]) / 60

  const [, digits, word] = NUMBER.exec(text) ?? []
  if (digits === undefined) return undefined
  if (!word) return Number(digits)
  const [, factor] = (unit && UNITS[unit].find(([pattern]) => pattern.test(word))) ?? []
  // 1,005 km are 1005 m, not 1004.9999999999999.
  return factor && Number((Number(digits) * factor).toFixed(6))
}

/**
 * Whether a whole number was typed with a point or comma: "1.700" may be 1700 or 1,7. A larger unit leaves
 * no doubt: "1,5 км" are 1500 m.
 */
export function isAmbiguous(typed: string, unit?: Unit): boolean {
  const [, digits, word] = /^([-+\d.]+)\s*(.*)$/.exec(clean(typed)) ?? []
  return Boolean(digits?.includes('.')) && (!word || readNumber(`1 ${word}`, unit) === 1)
}

/** Without grouping spaces, so that the text can be edited in its field. */
export const writeNumber = (value: number | null): string =>
  value === null ? '' : String(value).replace('.', ',')

/** Allows for binary fractions: 0.3 / 0.1 is 2.9999999999999996 in JavaScript. */
export const isMultipleOf = (value: number, step: number): boolean =>
  Math.abs(value / step - Math.round(value / step)) < 1e-6

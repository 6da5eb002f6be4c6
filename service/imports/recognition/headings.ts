import { WEEKDAY_LABELS } from '@/domain/schedule'

import { tidy } from './measures'

const WEEKDAYS = [
  'воскресенье|вс',
  'понедельник|пн',
  'вторник|вт',
  'среда|ср',
  'четверг|чт',
  'пятница|пт',
  'суббота|сб',
].map((names) => new RegExp(`(?<![а-я])(${names})(?![а-я])`))
const DAY =
  /(?<![а-яa-z])(?:(?:день|тренировка|занятие|day|workout) *[№#]? *(?:[a-zа-я]|\d+)(?![а-яa-z\d])|день [а-я]+)|^\d+ *(?:-?й )?день/
const MUSCLES =
  /^(?:(?:верх|низ|грудь|спина|ноги|плечи|руки|бицепс|трицепс|ягодицы|пресс|все тело|и)[ ,+/&-]*)+$/
const WEEK = /(?:неделя|week) *[№#]? *(\d+)|(\d+) *(?:-?я )?неделя/
const PART_OF_A_DAY = /^(разминка|заминка|основная|суперсет|трисет|круг|итого|всего|упражнени)/
const SAYS_NOTHING = /^((лист|sheet|таблица) *\d*|неделя *\d+|\d+ *(-?я )?неделя)$/
const LONGEST_NAME = 80

export interface Heading {
  /** The day's name; empty if the table doesn't name it. */
  name: string
  weekday: number | null
  /** Identifies the day, so that its repetition in the next week is recognised. */
  dayKey: string | null
  week: number | null
  /** Contains only names of muscles. */
  isMuscles: boolean
}

export const NAMELESS: Heading = {
  name: '',
  weekday: null,
  dayKey: null,
  week: null,
  isMuscles: false,
}

/** Turns a date into its weekday, since journals name days by dates. */
export function nameDate(text: string): string {
  const [date, day, month, year] = /^(\d\d?)\.(\d\d)\.(\d{4})$/.exec(text) ?? []
  if (!date) return text
  const weekday = new Date(Date.UTC(Number(year), Number(month) - 1, Number(day))).getUTCDay()
  return WEEKDAY_LABELS[weekday] ?? text
}

/** Null for texts that are too long or only divide a day, such as "warm-up". */
export function readHeading(text: string): Heading | null {
  const words = tidy(text)
  if (words.length > LONGEST_NAME || PART_OF_A_DAY.test(words)) return null
  const weekday = WEEKDAYS.findIndex((name) => name.test(words))
  const day = DAY.exec(words)?.[0].replaceAll(/[ №#]/g, '')
  const week = WEEK.exec(words)
  return {
    name: SAYS_NOTHING.test(words) ? '' : text,
    weekday: weekday === -1 ? null : weekday,
    dayKey: day ?? (weekday === -1 ? null : String(weekday)),
    week: week && Number(week[1] ?? week[2]),
    isMuscles: MUSCLES.test(words),
  }
}

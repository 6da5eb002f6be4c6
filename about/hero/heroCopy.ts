/**
 * Holds the hero's texts in three variants and lets `findCopy` pick one by number.
 */
export interface HeroCopy {
  eyebrow: string
  /** One block for each sentence. Text between asterisks is accented. */
  headline: string[]
  lead: string
}

/**
 * Has a name of its own so that `findCopy` can return it without a lookup that might fail.
 */
const first: HeroCopy = {
  eyebrow: 'PALVANO · РАБОЧЕЕ ПРОСТРАНСТВО ОНЛАЙН-ТРЕНЕРА',
  headline: ['У клиентов есть *тренер*.', 'У тренера должна быть *система*.'],
  lead: 'Palvano собирает программы, тренировки, питание, чек-ины и прогресс в одном месте. Мессенджер остаётся для общения. Меньше времени уходит на поиск, сверку и ручные отчёты.',
}

const copies = [
  first,
  {
    eyebrow: 'PALVANO · ДЛЯ ТРЕНЕРОВ С 15–40 КЛИЕНТАМИ',
    headline: ['Весь клиентский *контекст*.', 'Одно рабочее место.'],
    lead: 'Не нужно помнить, в каком чате лежит фото и какая версия программы актуальна. Открой клиента и сразу принимай решение.',
  },
  {
    eyebrow: 'PALVANO · СДЕЛАНО ДЛЯ РОССИЙСКОГО РЫНКА',
    headline: ['День начинается с *решений*, а не с поиска по чатам.'],
    lead: 'Дашборд показывает, кому ты нужен сегодня. Программы, результаты, чек-ины и динамика уже привязаны к клиенту.',
  },
]

/**
 * The remainder wraps large numbers round: 4 gives index 1. A negative or fractional number such
 * as −1 or 1.5 matches no index and gets `first`.
 */
export const findCopy = (variant: number): HeroCopy => copies[variant % copies.length] ?? first

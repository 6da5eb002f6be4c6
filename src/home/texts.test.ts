/*
 * Checks the greetings and check-in texts at the edges of their ranges, and the trend shown for a
 * weight.
 */
import { expect, test } from 'vitest'

import { describeNextCheckin, describeTimeLeft, getShownTrend, greet } from './texts'

test.each([
  [0, 'Анна', 'Доброй ночи, Анна!'],
  [5, '', 'Доброй ночи!'],
  [7, undefined, 'Доброе утро!'],
  [12, 'Анна', 'Добрый день, Анна!'],
  [18, null, 'Добрый вечер!'],
  [23, 'Анна', 'Добрый вечер, Анна!'],
])('at %i h %s is greeted with "%s"', (hour, name, greeting) => {
  expect(greet(hour, name)).toBe(greeting)
})

// An overdue check-in reads differently in the two texts: -3 is "3 days overdue" in the first but
// simply "today" in the second.
test.each([
  [-3, 'Просрочен на 3 дня', 'Следующий чек-ин сегодня'],
  [0, 'Сегодня', 'Следующий чек-ин сегодня'],
  [1, 'Осталось 1 день', 'Следующий чек-ин завтра'],
  [5, 'Осталось 5 дней', 'Следующий чек-ин через 5 дней'],
])('a check-in %i days away: "%s", "%s"', (days, pending, next) => {
  expect([describeTimeLeft(days), describeNextCheckin(days)]).toEqual([pending, next])
})

// The limit works one way: 0.04 turns "up" into "stable", but 0.3 does not turn "stable" into
// "up".
test.each([
  ['up', 0.04, 'stable'],
  ['down', -0.46, 'down'],
  ['stable', 0.3, 'stable'],
  ['stable', null, null],
  [null, 0.3, null],
] as const)('a weight going %s by %s a week shows %s', (trend, weeklyChange, shown) => {
  expect(getShownTrend({ currentWeight: 68, trend, weeklyChange })).toBe(shown)
})

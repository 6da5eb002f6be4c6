/*
 * Pins the greeting on both sides of its hour limits, and the day's summary line with and without
 * work.
 */
import { expect, test } from 'vitest'

import { quietMorning } from './dashboard.fixture'
import { describeToday, greet } from './texts'

// 11 and 12 lie on either side of noon, and 18 is the first evening hour; without a name the comma
// goes too.
test.each([
  [3, 'Марина', 'Доброе утро, Марина.'],
  [11, 'Марина', 'Доброе утро, Марина.'],
  [12, 'Марина', 'Добрый день, Марина.'],
  [18, undefined, 'Добрый вечер.'],
])('at %i hours %s reads "%s"', (hour, name, greeting) => {
  expect(greet(hour, name)).toBe(greeting)
})

test('the line of the day names what there is, and counts clients with signals', () => {
  expect(describeToday(quietMorning)).toBe('Сегодня всё проверено. Можно отдохнуть от ревью.')
  const client = { clientId: 'a', clientName: 'Анна', riskTier: 'low' as const, flags: [] }
  // Two entries without flags still count as 2, and the zero count of expiring programs leaves no
  // part in the line.
  const summary = {
    ...quietMorning,
    overview: { ...quietMorning.overview, pendingCheckIns: 21 },
    redFlags: [client, client],
  }
  expect(describeToday(summary)).toBe('Сегодня: 21 чек-ин, 2 красных флага')
})

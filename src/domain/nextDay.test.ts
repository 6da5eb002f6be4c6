/*
 * Checks which day of a program comes next after the recorded sessions. Short texts are expanded
 * into planned days and dated results, which then run through the whole computation.
 */
import { expect, test } from 'vitest'

import { collectRecordedSessions, computeNextTrainingDay } from './nextDay'

/** "A3 B C2": days with their sessions a week. */
function plan(text: string) {
  // Splitting an empty text gives one empty part, which has to go for a program without days.
  return text
    .split(' ')
    .filter(Boolean)
    .map((day, index) => ({
      id: day.slice(0, 1),
      order: index + 1,
      timesPerWeek: day.length > 1 ? Number(day.slice(1)) : null,
    }))
}

/** "A B": day A trained on the first date, day B on the second. */
function sessions(text: string) {
  return text
    .split(' ')
    .filter(Boolean)
    .map((dayId, index) => {
      // Padded dates sort correctly as texts, which is how sessions are ordered.
      const recordedDate = `2025-03-${String(index + 1).padStart(2, '0')}`
      return { dayId, results: [{ recordedDate, createdOnUtc: `${recordedDate}T10:00:00Z` }] }
    })
}

// "A3 B C2" gives the cycle A B C A C A, so four sessions lead to the fifth place, C. After "A C"
// the skipped B isn't made up for: the cycle is complete and starts again. An unknown X leaves the
// position as it was.
test.each([
  ['A B C', '', 'A', false],
  ['A B C', 'A B', 'C', false],
  ['A B C', 'A B C', 'A', true],
  ['A B C', 'A C', 'A', true],
  ['A B C', 'A A', 'B', false],
  ['A B C', 'X', 'A', false],
  ['A B C', 'A X', 'B', false],
  ['A2 B', 'A B', 'A', false],
  ['A2 B', 'A B A', 'A', true],
  ['A3 B C2', 'A B C A', 'C', false],
  ['', 'A', undefined, false],
])('of the days "%s" after "%s" comes %s', (days, trained, next, isNewRound) => {
  const result = computeNextTrainingDay(plan(days), sessions(trained))
  expect(result.day?.id).toBe(next)
  expect(result.isNewRound).toBe(isNewRound)
})

test('results of days that the program lost have no date', () => {
  expect(computeNextTrainingDay(plan('A'), sessions('X')).lastRecordedDate).toBeNull()
  expect(computeNextTrainingDay(plan('A'), sessions('A X')).lastRecordedDate).toBe('2025-03-01')
})

// The 12:00 result puts A after B's 11:30, and the later-listed 11:00 doesn't replace it.
test('a day trained on a date is one session, placed by its latest result', () => {
  const recordedDate = '2025-03-01'
  const at = (time: string) => ({ recordedDate, createdOnUtc: `${recordedDate}T${time}Z` })
  const recorded = collectRecordedSessions(
    [
      { dayId: 'A', results: [at('10:00'), at('12:00'), at('11:00')] },
      { dayId: 'B', results: [at('11:30')] },
    ],
    ['A', 'B'],
  )
  expect(recorded.map((session) => session.dayId)).toEqual(['B', 'A'])
})

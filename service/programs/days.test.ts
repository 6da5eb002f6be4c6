/*
 * Checks how days are numbered, duplicated and rescheduled, and how weekly volume follows from the
 * schedule. The cases share two days that differ in schedule and in exercises.
 */
import { expect, test } from 'vitest'

import { ExerciseType } from '@/domain/exercise'
import { ScheduleMode } from '@/domain/schedule'

import { addDay, duplicateDay, removeDay, switchSchedule } from './days'
import { dayOf } from './plans.fixture'
import { setsPerMuscleGroup } from './volume'

const days = [
  dayOf('a', 'A B', { order: 1, dayOfWeek: 5 }),
  dayOf('b', 'C', { order: 2, dayOfWeek: null, timesPerWeek: 3 }),
]

test('days are always numbered from 1', () => {
  const more = addDay(days, { id: 'c', name: 'c', dayOfWeek: 6, timesPerWeek: null })
  expect(more.map((day) => day.order)).toEqual([1, 2, 3])
  expect(removeDay(more, 'a').map(({ id, order }) => [id, order])).toEqual([
    ['b', 1],
    ['c', 2],
  ])
})

test('the copy of a day follows it and shares no id with it', () => {
  const copied = duplicateDay(days, 'a', (id) => `${id}2`)
  expect(copied.map(({ id, order }) => [id, order])).toEqual([
    ['a', 1],
    ['a2', 2],
    ['b', 3],
  ])
  expect(copied[1]?.exercises.map((exercise) => exercise.id)).toEqual(['A2', 'B2'])
})

// With no weekdays given, day a keeps its 5 and day b, which has none, gets 2. Given weekdays win,
// including 0. By frequency, a gets the minimum of 1 and b keeps its 3.
test.each([
  [ScheduleMode.Weekdays, null, [5, 2], [null, null]],
  [ScheduleMode.Weekdays, { a: 1, b: 0 }, [1, 0], [null, null]],
  [ScheduleMode.Frequency, null, [null, null], [1, 3]],
])('schedule mode %i with %j', (mode, weekdaysByDayId, weekdays, times) => {
  const switched = switchSchedule(days, mode, weekdaysByDayId)
  expect(switched.map((day) => day.dayOfWeek)).toEqual(weekdays)
  expect(switched.map((day) => day.timesPerWeek)).toEqual(times)
})

test('volume counts strength sets as often as they are trained in a week', () => {
  const facts = (exerciseId: string) => ({
    exerciseTypeId: exerciseId === 'B' ? ExerciseType.Mobility : ExerciseType.Strength,
    muscleGroupIds: exerciseId === 'C' ? [1, 9] : [1],
  })
  const volume = (scheduleModeId: ScheduleMode) =>
    setsPerMuscleGroup({ scheduleModeId, trainingDays: days }, facts)
  // Each exercise has 3 sets, and B doesn't count as it is a mobility exercise. By weekdays, A and
  // C give 3 + 3 for muscle group 1; by frequency, C is trained three times, so they give 3 + 9.
  expect(volume(ScheduleMode.Weekdays)).toEqual({ 1: 6, 9: 3 })
  expect(volume(ScheduleMode.Frequency)).toEqual({ 1: 12, 9: 9 })
})

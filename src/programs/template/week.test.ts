/*
 * Checks the figures of a week for saved and for proposed templates, and the list of sets by
 * muscle group. The saved case uses one template under two schedule modes, to show which figures
 * follow the mode that is passed in.
 */
import { expect, test } from 'vitest'

import { ScheduleMode } from '@/domain/schedule'

import { listVolume } from '../dayEditor/days/volume'
import { benchPress } from '../entry.fixture'
import { defaultTemplateDays } from './defaultDays'
import { countProposedWeek, countWeek } from './weeklyFigures'

/**
 * Each day has a single exercise, so the sets of a day equal the given number.
 */
const dayOf = (timesPerWeek: number, sets: number) => ({
  id: `${timesPerWeek}`,
  name: 'День',
  order: 1,
  dayOfWeek: null,
  timesPerWeek,
  exercises: [{ ...benchPress, prescription: { ...benchPress.prescription, sets } }],
})

test('sets of a week follow the schedule that is chosen, workouts the saved one', () => {
  const template = {
    id: 'strength',
    name: 'Сила',
    split: 'Custom',
    clientFeedbackModeId: null,
    scheduleModeId: ScheduleMode.Frequency,
    trainingDays: [dayOf(3, 10), dayOf(2, 8)],
  } as const
  // Copies the days into a mutable array, since "as const" made them readonly.
  const plan = { ...template, trainingDays: [...template.trainingDays] }
  // By frequency the days count 10 × 3 + 8 × 2 = 46 sets; by weekdays each counts once, 10 + 8 =
  // 18. The workouts stay at 3 + 2 = 5 because they follow the stored mode.
  expect(countWeek(plan, ScheduleMode.Frequency)).toEqual({ workouts: 5, exercises: 2, sets: 46 })
  expect(countWeek(plan, ScheduleMode.Weekdays)).toEqual({ workouts: 5, exercises: 2, sets: 18 })
})

test('a new template begins with as many workouts, however they are scheduled', () => {
  const countWorkouts = (schedule: ScheduleMode) =>
    ([1, 2, 3, 4, 5] as const).map(
      (split) => countProposedWeek(defaultTemplateDays(split, schedule)).workouts,
    )
  expect(countWorkouts(ScheduleMode.Weekdays)).toEqual([3, 4, 3, 5, 1])
  expect(countWorkouts(ScheduleMode.Frequency)).toEqual([3, 4, 3, 5, 1])
})

test('muscle groups are listed by their sets, those without any left out', () => {
  // Group 15 has 0 sets and is dropped. Group 99 has no name, so it is shown with the given
  // prefix.
  const rows = listVolume({ 1: 12, 8: 6, 11: 12, 15: 0, 99: 4 }, '#')
  expect(rows.map(({ label, count }) => `${label} ${count}`)).toEqual([
    'Грудь 12',
    'Квадрицепс 12',
    'Бицепс 6',
    '#99 4',
  ])
})

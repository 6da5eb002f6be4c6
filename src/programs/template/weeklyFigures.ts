/*
 * Adds up workouts, exercises and sets of a week, either from the days proposed for a new template
 * or from a saved one.
 */
import type { ProgramTemplate } from '@/domain/program'
import type { NewTemplate } from '@/domain/programRequests'
import { clampTimesPerWeek, countSessionsPerWeek, ScheduleMode } from '@/domain/schedule'

export interface WeeklyFigures {
  workouts: number
  exercises: number
  sets: number
}

const sum = (numbers: number[]): number => numbers.reduce((total, number) => total + number, 0)

/**
 * Only the workouts are counted; exercises and sets are fixed at 0 for proposed days.
 */
export const countProposedWeek = (days: NewTemplate['days']): WeeklyFigures => ({
  workouts: sum(days.map((day) => clampTimesPerWeek(day.timesPerWeek))),
  exercises: 0,
  sets: 0,
})

/** `schedule` may differ from the template's stored mode. */
export function countWeek(template: ProgramTemplate, schedule: ScheduleMode): WeeklyFigures {
  const days = template.trainingDays
  // A day with exercises of 4 and 3 sets, done three times a week, gives 7 × 3 = 21 by frequency
  // and 7 otherwise. A day without exercises gives 0.
  const countSets = ({ exercises, timesPerWeek }: (typeof days)[number]): number =>
    sum(exercises.map(({ prescription }) => prescription.sets)) *
    (schedule === ScheduleMode.Frequency ? clampTimesPerWeek(timesPerWeek) : 1)
  // The workouts come from the template alone and ignore the schedule argument; only the sets
  // follow it.
  return {
    workouts: countSessionsPerWeek(template),
    exercises: sum(days.map(({ exercises }) => exercises.length)),
    sets: sum(days.map(countSets)),
  }
}

/*
 * Turns recognised days into the body of a programme template. Each exercise is resolved through
 * the shared `ExerciseNames`, which may add it to the trainer's library, and the type found there
 * decides how its work is prescribed and what goes into the note.
 */
import { randomUUID } from 'node:crypto'

import { ClientFeedbackMode, SPLIT_ID_BY_NAME } from '@/domain/program'
import { ScheduleMode } from '@/domain/schedule'
import { arrange } from '@/domain/supersets'

import {
  planExercise,
  type PlannedDay,
  type PlannedExercise,
  type TemplateRow,
} from '../programs/plan'
import type { ExerciseNames } from './library'
import { describeRest, prescribe } from './prescribe'
import type { RecognisedDay } from './recognition/reader'
import type { RecognisedExercise } from './recognition/rows'

const LONGEST_NOTE = 500

function plan({ name, work, note }: RecognisedExercise, names: ExerciseNames): PlannedExercise {
  // The type comes from the library row, not from the table, so a strength exercise with 40
  // seconds keeps that time in its note.
  const { id, exerciseTypeId } = names.take(name, work)
  const notes = [note, ...describeRest(work, exerciseTypeId)].filter(Boolean)
  return {
    ...planExercise(randomUUID(), id, prescribe(work, exerciseTypeId)),
    note: notes.join('; ').slice(0, LONGEST_NOTE) || null,
  }
}

/** A plan by weekdays if the table names a weekday for each day, else by frequency. */
export function planWeek(
  days: readonly RecognisedDay[],
  names: ExerciseNames,
): Omit<TemplateRow, 'id' | 'createdOnUtc' | 'trainerId' | 'name'> {
  const weekdays = new Set(days.map(({ weekday }) => weekday))
  // A repeated weekday makes the set smaller than the list: Monday, Monday, Friday gives 2 against
  // 3 and falls back to frequency.
  const isByWeekday = weekdays.size === days.length && !weekdays.has(null)
  return {
    splitId: SPLIT_ID_BY_NAME.Custom,
    clientFeedbackModeId: ClientFeedbackMode.Simple,
    scheduleModeId: isByWeekday ? ScheduleMode.Weekdays : ScheduleMode.Frequency,
    trainingDays: days.map(({ name, weekday, exercises }, at): PlannedDay => ({
      id: randomUUID(),
      name,
      order: at + 1,
      dayOfWeek: isByWeekday ? weekday : null,
      timesPerWeek: isByWeekday ? null : 1,
      exercises: arrange(exercises.map((exercise) => plan(exercise, names))),
    })),
  }
}

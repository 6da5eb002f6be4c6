/*
 * Fills the store with an athlete's past programs and workouts, and carries a stored program on
 * towards the present. A history is built in blocks of eight weeks: a template is assigned, loads
 * are prescribed and the days are trained one by one. Going on with a program first gives the
 * athlete the recorded sets back, then trains the days still empty, and may begin the next
 * mesocycle. The athlete's forms and random source run through all of it, so programs have to be
 * handled in order of date.
 */
import { ExerciseType } from '@/domain/exercise'
import { expandSessionSequence } from '@/domain/nextDay'
import { ClientFeedbackMode } from '@/domain/program'
import { ScheduleMode } from '@/domain/schedule'
import { DeloadReason } from '@/domain/workout'

import { addDays, daysBetween, weekdayOf } from '../../dates'
import { exercises } from '../../exercises/library'
import { idFor } from '../../ids'
import { assignTemplate, nextMesocycleName, startNextMesocycle } from '../../programs/assignments'
import type { PlannedDay, ProgramRow, TemplateRow } from '../../programs/plan'
import { activateProgram, programs } from '../../programs/programs'
import { results, resultsOfProgram } from '../results'
import { countCompletedSessions, type ResultRow } from '../sessions'
import type { Athlete } from './athlete'
import { shareOfHeaviest } from './loads'
import { trainDay } from './session'
import { comments } from './words'

interface Training {
  today: string
  /** The first day on which something is recorded. */
  since: string
  /** The client who trains; null for the trainer's own training. */
  clientId: string | null
  trainerName: string
  /**
   * Also makes the sessions of the last seven days certain, and moves a new plan so that its first
   * day falls on today's weekday.
   */
  trainsToday: boolean
}

export interface History extends Training {
  plans: readonly TemplateRow[]
  /** The last day on which a program may begin. */
  until: string
}

/**
 * Used both as the length of a program and as the distance between two starts. If these differed,
 * the programs would overlap or leave gaps.
 */
const WEEKS = 8

/** Weekdays by number of sessions a week. */
const spreads: readonly (readonly number[])[] = [
  [],
  [3],
  [2, 5],
  [1, 3, 5],
  [1, 2, 4, 6],
  [1, 2, 3, 5, 6],
  [1, 2, 3, 4, 5, 6],
  [0, 1, 2, 3, 4, 5, 6],
]

/** Successive programs of eight weeks with their results. The last one expires if none follows. */
export function seedHistory(athlete: Athlete, history: History): ProgramRow[] {
  const seeded: ProgramRow[] = []
  for (let start = history.since; start <= history.until; start = addDays(start, WEEKS * 7)) {
    // Plans are used in turn and the last one repeats: two plans for four programs give 0, 1, 1,
    // 1. An empty list gives the index -1, no template, and so no programs.
    const template = history.plans[Math.min(seeded.length, history.plans.length - 1)]
    if (!template) break
    const former = seeded.at(-1)
    if (former) programs.update(former.id, { status: 'Completed' })
    const program = seedProgram(athlete, history, template, start, former)
    // A program that ends today is still active.
    const isOver = program.duration.endDate < history.today
    seeded.push(programs.put({ ...program, status: isOver ? 'Expired' : 'Active' }))
  }
  return seeded
}

/** Ids for a program and all its parts, the program's own first. */
function idsFor(clientId: string | null, startDate: string): () => string {
  // The counter starts at 0 with each call of `idsFor`. The first id can therefore be worked out
  // again from the client and the start date, on which `goOnTraining` relies.
  let part = 0
  return () => idFor('program', clientId ?? 'own', startDate, part++)
}

/** Adds days to the current program. After a seeded program's end, the next mesocycle begins. */
export function goOnTraining(athlete: Athlete, program: ProgramRow, training: Training): void {
  const recorded = resultsOfProgram(program.id)
  // Finds the entries done with less weight than the same exercise on another day. Five
  // repetitions on one day and ten on another give the second a share of 1 - 5 × 0.04 = 0.8.
  const lightIds = new Set(
    program.trainingDays
      .flatMap(({ exercises }) => exercises)
      .filter((exercise) => shareOfHeaviest(program.trainingDays, exercise) < 1)
      .map(({ id }) => id),
  )
  for (const { exerciseId, exerciseEntryId, sets, isDeload } of recorded) {
    // `recall` keeps the latest sets it gets, so a deload or a light day would set the athlete
    // back to a reduced weight.
    if (!isDeload && !lightIds.has(exerciseEntryId)) athlete.recall(exerciseId, sets)
  }
  const deloads = train(athlete, training, program, recorded)
  const workoutDeloads = [...program.workoutDeloads, ...deloads]
  const current = programs.update(program.id, { workoutDeloads })
  const { clientId, duration } = current
  // The first id of the sequence is the program's own. If it matches, the program was seeded for
  // this client and start date; other programs get no successor.
  const isSeeded = current.id === idsFor(clientId, duration.startDate)()
  const startDate = addDays(duration.endDate, 1)
  // Also ends the recursion, once the next program would begin after today.
  if (!isSeeded || startDate > training.today) return

  const next = startNextMesocycle(current, {
    createId: idsFor(clientId, startDate),
    createdOnUtc: `${startDate}T05:00:00.000Z`,
    startDate,
    weeks: WEEKS,
  })
  // `next` was made before the activation, so the active status is set by hand for the call that
  // follows.
  activateProgram(programs.put(next))
  goOnTraining(athlete, { ...next, status: 'Active' }, training)
}

function seedProgram(
  athlete: Athlete,
  history: History,
  template: TemplateRow,
  startDate: string,
  former: ProgramRow | undefined,
): ProgramRow {
  const { clientId, today } = history
  const isSamePlan = former?.name.startsWith(template.name)
  const draft = assignTemplate(
    { ...template, name: isSamePlan && former ? nextMesocycleName(former.name) : template.name },
    {
      createId: idsFor(clientId, startDate),
      createdOnUtc: `${addDays(startDate, -2)}T16:40:00.000Z`,
      clientId,
      startDate,
      weeks: WEEKS,
    },
  )
  // If today is weekday 4 and the plan begins on 1, the shift is 3 and a day on 5 moves to (5 + 3
  // + 7) % 7 = 1.
  const shift = history.trainsToday ? weekdayOf(today) - (draft.trainingDays[0]?.dayOfWeek ?? 0) : 0
  const isAdvanced = draft.clientFeedbackModeId === ClientFeedbackMode.Advanced
  const effort = isAdvanced ? { rpe: 8, rir: 2 } : {}
  const program = {
    ...draft,
    trainingDays: draft.trainingDays.map((day) =>
      prescribeLoads(athlete, draft, day, shift, effort),
    ),
    trainerComments: clientId === null ? [] : commentsOn(draft),
    allowClientAdHocSubstitutions: clientId !== null && athlete.seed.diligence > 0.85,
  }
  // Trains with the loads already prescribed. The results are stored before the program itself, so
  // the caller has to put the returned row.
  return { ...program, workoutDeloads: train(athlete, history, program) }
}

function commentsOn({ trainingDays }: ProgramRow): ProgramRow['trainerComments'] {
  return trainingDays.flatMap((day) =>
    day.exercises.flatMap(({ id, exerciseId }) => {
      const text = comments[exercises.get(exerciseId)?.name ?? '']
      return text ? { id: idFor('comment', id), exerciseEntryId: id, text } : []
    }),
  )
}

function prescribeLoads(
  athlete: Athlete,
  { trainingDays }: ProgramRow,
  day: PlannedDay,
  shift: number,
  effort: { rpe?: number; rir?: number },
): PlannedDay {
  // The shift can be as low as -6, and the added 7 keeps the remainder from being negative: day 2
  // with a shift of -4 becomes 5.
  return {
    ...day,
    dayOfWeek: day.dayOfWeek === null ? null : (day.dayOfWeek + shift + 7) % 7,
    exercises: day.exercises.map((exercise) => {
      if (exercises.get(exercise.exerciseId)?.exerciseTypeId !== ExerciseType.Strength) {
        return exercise
      }
      // The share is taken over all days of the plan, so heavy and light days get different
      // weights from one and the same form.
      const weight = athlete.workingWeight(exercise, shareOfHeaviest(trainingDays, exercise))
      return { ...exercise, prescription: { ...exercise.prescription, weight, ...effort } }
    }),
  }
}

/** The training day for a weekday after `position` sessions. */
function dayFor(program: ProgramRow, weekday: number, position: number): PlannedDay | undefined {
  // Days bound to weekdays ignore `position`. By frequency, the sequence runs round: three
  // sessions fall on weekdays 1, 3 and 5, and position 4 gives the second of them. An empty
  // sequence, or one longer than seven, gives no day.
  if (program.scheduleModeId !== ScheduleMode.Frequency) {
    return program.trainingDays.find((day) => day.dayOfWeek === weekday)
  }
  const sequence = expandSessionSequence(program.trainingDays)
  return spreads[sequence.length]?.includes(weekday)
    ? sequence[position % sequence.length]
    : undefined
}

/** Adds results, except on days that have some already. */
function train(
  athlete: Athlete,
  { today, since, trainerName, trainsToday }: Training,
  program: ProgramRow,
  recorded: readonly ResultRow[] = [],
): ProgramRow['workoutDeloads'] {
  const { seed, random } = athlete
  const { startDate, weeks } = program.duration
  const deloads: ProgramRow['workoutDeloads'] = []
  const recordedDates = new Set(recorded.map(({ recordedDate }) => recordedDate))
  // The limit is exclusive, so yesterday is the last day that can be filled and today stays open.
  // A program that hasn't begun gives no days.
  const lastDay = Math.min(weeks * 7, daysBetween(startDate, today))
  let position = countCompletedSessions(recorded)
  let wasAway = false
  const firstDay = Math.max(0, daysBetween(startDate, since))
  for (let index = firstDay; index < lastDay; index++) {
    const date = addDays(startDate, index)
    const daysAgo = daysBetween(date, today)
    // Comes first so that a recorded date uses up no random number and doesn't count as an
    // absence.
    if (recordedDates.has(date)) continue
    const day = dayFor(program, weekdayOf(date), position)
    const isThere = seed.wasThere(daysAgo)
    // Noted on days without a session too, and kept until the next session is done.
    if (!isThere) wasAway = true
    const isReliable = trainsToday && daysAgo <= 7
    // Chance is asked only when a session is due and the athlete is there. A diligence of 0.8
    // leaves out about one session in five.
    if (!day || !isThere || !(isReliable || random.chance(seed.diligence))) continue
    const isLastWeek = index >= (weeks - 1) * 7
    const isTired = isLastWeek && seed.levelId === 3
    // An absence outranks tiredness. Without one, only level 3 gets a deload, in the last week,
    // which begins at index 49 of eight weeks.
    const deloadReasonId = wasAway ? DeloadReason.Illness : isTired ? DeloadReason.Fatigue : null
    if (deloadReasonId) {
      deloads.push({ trainingDayId: day.id, recordedDate: date, reasonId: deloadReasonId })
    }
    const session = { program, day, date, deloadReasonId, trainerName }
    for (const result of trainDay(athlete, session)) results.put(result)
    wasAway = false
    // Moves on only after a session that was done, so by frequency a missed one is made up on the
    // next training weekday instead of being dropped.
    position++
  }
  return deloads
}

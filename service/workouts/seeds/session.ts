/*
 * Invents the results of one workout for a seeded athlete. trainDay first draws what holds for the
 * whole session (start, point of giving up, who recorded it), then goes through the exercises in
 * order. For each one setsOf chooses a generator by type, hands the sets to the athlete, and has
 * strength and cardio sets rated. All chance comes from the athlete's one random source, and how
 * many draws are made depends on earlier outcomes.
 */
import { ExerciseType } from '@/domain/exercise'
import { ClientFeedbackMode } from '@/domain/program'
import { type DeloadReason, SetFeedbackMode } from '@/domain/workout'

import { exercises } from '../../exercises/library'
import { idFor } from '../../ids'
import type { PlannedDay, PlannedExercise, ProgramRow } from '../../programs/plan'
import type { ResultRow, StoredSet } from '../sessions'
import type { Athlete } from './athlete'
import { shareOfHeaviest } from './loads'
import { feedbacks, notes, substitutionReasons } from './words'

/** Metres a second, by equipment. */
const speeds: Record<number, number> = { 8: 2.4, 9: 6.8, 10: 3.2 }

/**
 * Keeps hours and minutes valid in an ISO time: 7 becomes "07".
 */
const twoDigits = (value: number): string => String(value).padStart(2, '0')

function cardioSets({ random }: Athlete, planned: PlannedExercise): StoredSet[] {
  const { sets, durationSeconds, targetHrMin, targetHrMax } = planned.prescription
  const equipment = exercises.get(planned.exerciseId)?.equipmentTypeId ?? null
  // Without equipment a pace of 2.7 applies. Equipment that the table doesn't list gives
  // undefined, and its sets then carry no distance at all.
  const speed = equipment === null ? 2.7 : speeds[equipment]
  return Array.from({ length: sets }, (_, index) => {
    // The distance follows from the varied time, so both fit together: 600 s at 2.4 m/s is about
    // 1440 m before its own spread. Likewise maxHr is built on avgHr and can't fall below it.
    const seconds = Math.round((durationSeconds ?? 600) * random.between(0.92, 1.06))
    const avgHr = random.integer(targetHrMin ?? 110, targetHrMax ?? 130)
    return {
      setNumber: index + 1,
      durationSeconds: seconds,
      ...(speed && { distanceMeters: Math.round(seconds * speed * random.between(0.94, 1.08)) }),
      avgHr,
      maxHr: avgHr + random.integer(6, 16),
    }
  })
}

/**
 * A planned hold is varied in steps of five seconds, so 30 with a draw of -1 becomes 25. Exercises
 * without a hold get repetitions instead, never both.
 */
function mobilitySets({ random }: Athlete, planned: PlannedExercise): StoredSet[] {
  const { sets, holdSeconds, repsMax } = planned.prescription
  return Array.from({ length: sets }, (_, index) => ({
    setNumber: index + 1,
    ...(holdSeconds === null
      ? { reps: repsMax ?? 8 }
      : { holdSeconds: holdSeconds + 5 * random.integer(-1, 2) }),
  }))
}

/**
 * Sets get either a difficulty or the pair of rpe and rir, and the mode stored with each set tells
 * which.
 */
function rated({ random }: Athlete, sets: StoredSet[], mode: number | null): StoredSet[] {
  if (mode !== ClientFeedbackMode.Advanced) {
    // The repeated values weight the pick: 3 fills half of the list, 2 only one place in six.
    return sets.map((set) => ({
      ...set,
      difficulty: random.pick([2, 3, 3, 3, 4, 4]),
      feedbackModeId: SetFeedbackMode.Simple,
    }))
  }
  return sets.map((set, index) => {
    // Effort rises by half a point a set. The third set with a draw of 1 gets 7 + 0.5 × 3 = 8.5,
    // which leaves an rir of 1.5. From the seventh set on rpe stays at 10 and rir at 0.
    const rpe = Math.min(10, 7 + 0.5 * (index + random.integer(0, 2)))
    return { ...set, rpe, rir: Math.min(5, 10 - rpe), feedbackModeId: SetFeedbackMode.Advanced }
  })
}

function setsOf(
  athlete: Athlete,
  exerciseId: string,
  planned: PlannedExercise,
  program: ProgramRow,
  isDeload: boolean,
): StoredSet[] {
  // Only lifted weights use this share, so a deload lowers them to 70 % and leaves cardio and
  // mobility work as planned.
  const share = shareOfHeaviest(program.trainingDays, planned) * (isDeload ? 0.7 : 1)
  const type = exercises.get(exerciseId)?.exerciseTypeId
  // The type is that of the exercise done, while sets and targets still come from the planned one.
  // Mobility returns early because its sets are not rated.
  if (type === ExerciseType.Mobility) {
    return athlete.record(exerciseId, mobilitySets(athlete, planned))
  }
  const sets =
    type === ExerciseType.Cardio
      ? athlete.record(exerciseId, cardioSets(athlete, planned))
      : athlete.lift(exerciseId, planned, share)
  return rated(athlete, sets, program.clientFeedbackModeId)
}

export interface SessionSeed {
  program: ProgramRow
  day: PlannedDay
  date: string
  /**
   * Null for an ordinary session. A reason marks each result as a deload and lightens the lifts.
   */
  deloadReasonId: DeloadReason | null
  trainerName: string
}

/** The results of one workout. Some exercises are skipped or replaced. */
export function trainDay(athlete: Athlete, session: SessionSeed): ResultRow[] {
  const { program, day, date, deloadReasonId, trainerName } = session
  const { random, seed } = athlete
  // In minutes after midnight. A name of 5 letters and a draw of 20 give 300 + 300 + 20 = 620, or
  // 10:20. The base hour is 16 at the latest, so the nine-minute steps of a usual workout don't
  // run past midnight.
  const startsAt = 5 * 60 + (seed.name.length % 12) * 60 + random.integer(0, 50)
  // A diligence of 0.75 gives a chance of 0.25 × 0.4 = 0.1 to stop early. Infinity is above every
  // index, so nothing is cut off then.
  const giveUpAt = random.chance((1 - seed.diligence) * 0.4) ? random.integer(2, 4) : Infinity
  const recordedBy = random.chance(0.06) ? trainerName : seed.name

  return day.exercises.map((planned, index): ResultRow => {
    const minute = startsAt + index * 9
    const createdOnUtc = `${date}T${twoDigits(Math.floor(minute / 60))}:${twoDigits(minute % 60)}:00.000Z`
    const result = {
      id: idFor('result', planned.id, date),
      programId: program.id,
      trainingDayId: day.id,
      exerciseEntryId: planned.id,
      exerciseId: planned.exerciseId,
      recordedDate: date,
      recordedBy,
      createdOnUtc,
      ...(deloadReasonId && { isDeload: true as const, deloadReasonId }),
    }
    // Returns before setsOf, so exercises that were given up never reach the athlete's own record.
    if (index >= giveUpAt) return { ...result, status: 'Skipped', sets: [] }

    // An exercise without alternatives yields undefined here and is simply done as planned.
    const alternative = random.chance(0.05) ? planned.alternatives[0] : undefined
    const exerciseId = alternative?.exerciseId ?? planned.exerciseId
    const sets = setsOf(athlete, exerciseId, planned, program, deloadReasonId !== null)
    const remark = random.chance(0.05) && { note: random.pick(notes) }
    // Feedback answers a note, so there is none without one. For an unanswered athlete it is still
    // drawn and then dropped, which keeps the number of draws the same.
    const answer = remark && random.chance(0.5) && { feedback: random.pick(feedbacks) }
    const told = { ...result, ...remark, ...(!seed.isUnanswered && answer) }
    if (alternative) {
      const substitutionReason = random.pick(substitutionReasons)
      return { ...told, exerciseId, substitutionReason, status: 'Substituted', sets }
    }
    // With more than two sets at least two remain after the last one is cut.
    if (sets.length > 2 && random.chance(0.04)) {
      return { ...told, status: 'PartiallyDone', sets: sets.slice(0, -1) }
    }
    return { ...told, status: 'Completed', sets }
  })
}

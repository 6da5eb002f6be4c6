/*
 * Checks a client's training history for signs of trouble and words each finding in Russian. Every
 * check takes the history and a day and returns one finding or null, so the checks share no state
 * and can run in any order. Sessions, lifts and skips count only if dated before that day. The two
 * checks on lifts go through the exercises and stop at the first one that matches, so further
 * affected exercises stay unreported.
 */
import { addDays, daysBetween } from '../../dates'
import { exercises } from '../../exercises/library'
import { countPlannedSessions } from '../../workouts/sessions'
import { count, countDays, countTimes, formatNumber } from '../words'
import type { Lift } from './history'
import type { Watch } from './watch'

const TWO_WEEKS = 14
const BARBELL = 1

export const lowCompliance: Watch = ({ client, programs, sessions }, today) => {
  // The window is the fourteen days before today: for 2024-05-15 it runs from 05-01 to 05-14.
  const from = addDays(today, -TWO_WEEKS)
  const yesterday = addDays(today, -1)
  const planned = programs.reduce(
    (sum, program) => sum + countPlannedSessions(program, from, yesterday, client),
    0,
  )
  const done = sessions.filter((date) => date >= from && date < today).length
  // With nothing planned this is NaN or Infinity, which does no harm because the next line returns
  // for fewer than two planned sessions. Example: 5 done of 8 gives 0.625, so a warning with "63%"
  // and "3 пропуска из 8"; below 0.5 it turns into danger.
  const share = done / planned
  if (planned < 2 || share >= 0.7) return null
  const missed = count(planned - done, 'пропуск', 'пропуска', 'пропусков')
  return {
    severity: share < 0.5 ? 'danger' : 'warning',
    description: `Посещаемость ${Math.round(share * 100)}%: ${missed} из ${planned} за 2 недели`,
    path: 'program',
  }
}

const nameOf = (exerciseId: string): string => exercises.get(exerciseId)?.name ?? 'Упражнение'

/** An exercise's last three workouts. Null if there are fewer, or none within two weeks. */
function lastThree(lifts: readonly Lift[], today: string): [Lift, Lift, Lift] | null {
  // Relies on the lifts being sorted by date, oldest first. Only the newest of the three has to be
  // recent; the other two may be much older.
  const [first, second, third] = lifts.filter(({ date }) => date < today).slice(-3)
  if (!first || !second || !third || third.date < addDays(today, -TWO_WEEKS)) return null
  return [first, second, third]
}

const isCompound = (exerciseId: string): boolean => {
  const exercise = exercises.get(exerciseId)
  // An exercise missing from the table counts as not compound, so it is passed over.
  return exercise?.equipmentTypeId === BARBELL && exercise.muscleGroupIds.length > 1
}

export const strengthRegression: Watch = ({ lifts }, today) => {
  for (const [exerciseId, all] of lifts) {
    const three = isCompound(exerciseId) ? lastThree(all, today) : null
    if (!three) continue
    const [first, second, third] = three
    // Weights must fall strictly while repetitions never rise, and the effort of the last workout
    // must be at least that of the first. So 100, 97.5 and 95 kg for 5 repetitions each at RPE 8
    // and then 9 is reported; the middle RPE isn't looked at. Without an RPE at either end, the
    // exercise is skipped.
    const isLighter = first.weight > second.weight && second.weight > third.weight
    const isNoLonger = second.reps <= first.reps && third.reps <= second.reps
    if (!isLighter || !isNoLonger || !first.rpe || !third.rpe || third.rpe < first.rpe) continue
    const weights = three.map(({ weight }) => formatNumber(weight)).join(' → ')
    return {
      severity: 'danger',
      description: `${nameOf(exerciseId)}: ${weights} кг за 3 тренировки`,
      path: 'program',
    }
  }
  return null
}

export const rpeCreep: Watch = ({ lifts }, today) => {
  for (const [exerciseId, all] of lifts) {
    const three = lastThree(all, today)
    if (!three) continue
    const [first, second, third] = three
    const weights = three.map(({ weight }) => weight)
    // Half a kilogram of spread still counts as the same weight, such as 60, 60.5 and 60.
    const isSameWeight = Math.max(...weights) - Math.min(...weights) <= 0.5
    const isSameReps = first.reps === second.reps && second.reps === third.reps
    if (!isSameWeight || !isSameReps || !first.rpe || !second.rpe || !third.rpe) continue
    // Compares only the ends: 7 to 8.5 is reported, 7 to 8 isn't, whatever lies between.
    if (third.rpe - first.rpe < 1.5) continue
    const efforts = `${formatNumber(first.rpe)} до ${formatNumber(third.rpe)}`
    return {
      severity: 'warning',
      description: `${nameOf(exerciseId)}: RPE вырос с ${efforts} при том же весе`,
      path: 'program',
    }
  }
  return null
}

export const recurringSkip: Watch = ({ skips }, today) => {
  const from = addDays(today, -TWO_WEEKS)
  const times = new Map<string, number>()
  for (const { exerciseId, date } of skips) {
    if (date >= from && date < today) times.set(exerciseId, (times.get(exerciseId) ?? 0) + 1)
  }
  // The sort is stable, so among equal counts the exercise met first in the skips wins. A single
  // skip isn't reported.
  const [worst] = [...times].sort(([, a], [, b]) => b - a)
  if (!worst || worst[1] < 2) return null
  return {
    severity: 'warning',
    description: `${nameOf(worst[0])}: пропуск ${countTimes(worst[1])} за 2 недели`,
    path: 'program',
  }
}

export const mesocyclePhaseEnd: Watch = ({ programs }, today) => {
  const current = programs.find(
    ({ duration, wasReplaced }) =>
      !wasReplaced && duration.startDate <= today && duration.endDate >= today,
  )
  // Infinity stands for "no current program". Otherwise the number is from 0, on the program's
  // last day, upwards, since programs that have ended were filtered out.
  const daysLeft = current ? daysBetween(today, current.duration.endDate) : Infinity
  if (!current || daysLeft > 7) return null
  const end = daysLeft === 0 ? 'сегодня' : `через ${countDays(daysLeft)}`
  return { severity: 'info', description: `«${current.name}» закончится ${end}`, path: 'program' }
}

import { computed, type MaybeRefOrGetter } from 'vue'

import { parseLocalDate, useToday, type LocalDate } from '@/core/dates'
import type { TodayWorkout } from '@/domain/clientHome'
import { computeNextTrainingDay } from '@/domain/nextDay'
import type { AssignedProgram, TrainingDay } from '@/domain/program'
import { isFrequencySchedule } from '@/domain/schedule'
import type { ProgramDayStatus } from '@/domain/workout'

import { useActiveProgram } from './queries'

/** The training of the weekday, or the next one in turn. */
export function findPlannedDay(
  program: Pick<AssignedProgram, 'trainingDays' | 'duration' | 'scheduleModeId'>,
  daysStatus: readonly ProgramDayStatus[],
  date: LocalDate,
): TrainingDay | null {
  const { trainingDays, duration } = program
  if (date < duration.startDate || date > duration.endDate) return null
  if (!isFrequencySchedule(program)) {
    const weekday = parseLocalDate(date).getDay()
    return trainingDays.find(({ dayOfWeek }) => dayOfWeek === weekday) ?? null
  }
  const latestResults = daysStatus.map(({ trainingDayId, lastCompletedDate: recordedDate }) => ({
    dayId: trainingDayId,
    results: recordedDate ? [{ recordedDate, createdOnUtc: '' }] : [],
  }))
  return computeNextTrainingDay(trainingDays, latestResults).day
}

export const describeWorkout = (
  { id: programId, name: programName }: AssignedProgram,
  { id: dayId, name: dayName, exercises }: TrainingDay,
  alreadyRecordedToday: boolean,
): TodayWorkout => ({
  programId,
  programName,
  dayId,
  dayName,
  exerciseCount: exercises.length,
  alreadyRecordedToday,
})

/**
 * Today's workout by the program that is kept on the device, for when the service can't tell. Null
 * when there is none, undefined when the program is not known.
 */
export function usePlannedWorkout(enabled: MaybeRefOrGetter<boolean>) {
  const { today } = useToday()
  const { program, daysStatus } = useActiveProgram(enabled)
  return computed((): TodayWorkout | null | undefined => {
    if (!program.value) return program.value
    const day = findPlannedDay(program.value, daysStatus.value ?? [], today.value)
    return day && describeWorkout(program.value, day, false)
  })
}

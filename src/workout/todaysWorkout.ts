import { computed, type MaybeRefOrGetter } from 'vue'

import { parseLocalDate, useToday, type LocalDate } from '@/core/dates'
import type { TodayWorkout } from '@/domain/clientHome'
import { decideDayType } from '@/domain/dayType'
import { findPlannedDay } from '@/domain/plannedDay'
import type { AssignedProgram, TrainingDay } from '@/domain/program'
import { isDone } from '@/domain/workout'

import { isDayRecorded } from './dayRecorded'
import { useActiveProgramDays } from './dayResults'

const isRunning = (
  { duration: { startDate, endDate } }: Pick<AssignedProgram, 'duration'>,
  date: LocalDate,
): boolean => startDate <= date && date <= endDate

const describe = (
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

/** Today's workout from this device's data, for when the service can't be reached or lacks results. */
export function useTodaysWorkout(enabled: MaybeRefOrGetter<boolean>) {
  const { today } = useToday()
  const { program, days } = useActiveProgramDays(enabled)

  /** Today's workout by the plan alone. Null: none planned; undefined: program not loaded. */
  const planned = computed((): TodayWorkout | null | undefined => {
    if (!program.value) return program.value
    const day = findPlannedDay(program.value, days.value, today.value)
    return day && describe(program.value, day, false)
  })

  /** The training day recorded today, the latest if there are several. */
  const recorded = computed((): TodayWorkout | undefined => {
    const [latest] = days.value
      .flatMap(({ day, results }) => results.map((result) => ({ day, results, result })))
      .filter(({ result }) => result.recordedDate === today.value)
      .sort((a, b) => b.result.createdOnUtc.localeCompare(a.result.createdOnUtc))
    if (!program.value || !latest) return undefined
    const { day, results } = latest
    return describe(program.value, day, isDayRecorded(day.exercises, results, today.value))
  })

  /** Dates with at least one result of the program. */
  const trainedDates = computed(() => {
    const done = days.value.flatMap(({ results }) => results.filter(isDone))
    return new Set(done.map(({ recordedDate }) => recordedDate))
  })

  /** A guess from the plan; the trainer's own choice of training days is known only to the service. */
  const isTrainingDay = computed(() => {
    const { dayType } = decideDayType({
      chosen: null,
      hasWorkout: trainedDates.value.has(today.value),
      program: program.value && isRunning(program.value, today.value) ? program.value : null,
      weekday: parseLocalDate(today.value).getDay(),
    })
    return dayType === 'training'
  })

  return { planned, recorded, trainedDates, isTrainingDay }
}

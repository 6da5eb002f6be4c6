import { isFrequencySchedule, type DaySchedule, type ScheduleMode } from './schedule'

export type DayType = 'training' | 'rest'

export interface DecidedDayType {
  dayType: DayType
  dayTypeSource: 'manual' | 'workout' | 'schedule' | 'default'
}

interface KnownOfDay {
  /** What the trainer has set by hand. */
  chosen: DayType | null
  hasWorkout: boolean
  /** The program that runs on that day. */
  program: {
    scheduleModeId: ScheduleMode | null
    trainingDays: readonly Pick<DaySchedule, 'dayOfWeek'>[]
  } | null
  /** From 0 (Sunday) to 6. */
  weekday: number
}

/**
 * A program by frequency ("3 times a week") has no planned days: each is a rest day until a workout is
 * recorded.
 */
export function decideDayType({
  chosen,
  hasWorkout,
  program,
  weekday,
}: KnownOfDay): DecidedDayType {
  if (chosen) return { dayType: chosen, dayTypeSource: 'manual' }
  if (hasWorkout) return { dayType: 'training', dayTypeSource: 'workout' }
  const isPlanned =
    program &&
    !isFrequencySchedule(program) &&
    program.trainingDays.some(({ dayOfWeek }) => dayOfWeek === weekday)
  return isPlanned
    ? { dayType: 'training', dayTypeSource: 'schedule' }
    : { dayType: 'rest', dayTypeSource: 'default' }
}

/*
 * Defines the tabs that narrow the notification history by type. A type that no tab names, such as
 * WorkoutFeedback or Inactivity, belongs only to the first tab, which has no `types` and so sets
 * no limit.
 */
import { NotificationType } from '@/domain/notification'

const T = NotificationType

interface FilterTab {
  id: string
  label: string
  /** Left out for all types. */
  types?: NotificationType[]
}

export const NOTIFICATION_FILTER_TABS: readonly FilterTab[] = [
  { id: 'all', label: 'Все' },
  {
    id: 'checkins',
    label: 'Чек-ины',
    types: [T.CheckInSubmitted, T.OverdueCheckIn, T.CheckInPending, T.MultipleCheckInsMissed],
  },
  { id: 'workouts', label: 'Тренировки', types: [T.MissedWorkout, T.WorkoutCompleted] },
  {
    id: 'programs',
    label: 'Программы',
    types: [T.ProgramActivated, T.ProgramExpired, T.ProgramExpirationWarning],
  },
  { id: 'nutrition', label: 'Питание', types: [T.MacrosUpdated] },
]

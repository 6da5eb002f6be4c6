/*
 * Holds the colours and icons of notification types in two separate tables, each looked up by a
 * plain number. Because the keys are typed as numbers and not as the enum, the compiler does not
 * demand an entry for a new type. The pairs are the same as in `newsTable.ts`, so a change here
 * has to be repeated there if the two are to agree.
 */
import {
  Apple,
  BatteryLow,
  Bell,
  CalendarCheck,
  CalendarClock,
  ClipboardCheck,
  ClipboardList,
  ClipboardX,
  Clock,
  Dumbbell,
  ListTodo,
  MessageSquare,
  Moon,
  Salad,
  TrendingDown,
  UserPlus,
  type LucideIcon,
} from '@lucide/vue'

import { NotificationType } from '@/domain/notification'

const T = NotificationType

const ACCENT = 'bg-accent'
const ERROR = 'bg-error'
const WARNING = 'bg-warning'

/** How the trainer's lists mark a notification: a white icon on a round of this colour. */
export const NOTIFICATION_TYPE_COLORS: Readonly<Record<number, string>> = {
  [T.ProgramActivated]: ACCENT,
  [T.CheckInFeedback]: ACCENT,
  [T.CheckInSubmitted]: ACCENT,
  [T.QuestionnaireSubmitted]: ACCENT,
  [T.CheckInPending]: ACCENT,
  [T.WorkoutCompleted]: ACCENT,
  [T.DeloadInitiated]: ACCENT,
  [T.WorkoutFeedback]: ACCENT,
  [T.ClientRegistered]: ACCENT,
  [T.FirstDiaryEntryLogged]: ACCENT,
  [T.ProgramExpired]: ERROR,
  [T.OverdueCheckIn]: ERROR,
  [T.Inactivity]: ERROR,
  [T.MultipleCheckInsMissed]: ERROR,
  [T.MacrosUpdated]: WARNING,
  [T.MissedWorkout]: WARNING,
  [T.LowCompliance]: WARNING,
  [T.ProgramExpirationWarning]: WARNING,
  [T.DailyMacroDeviationDetected]: WARNING,
  [T.FoodDiaryWeeklyCompliance]: 'bg-success',
}

/**
 * Types that share an icon may still differ by colour: TrendingDown is on accent for
 * DeloadInitiated but on warning for LowCompliance. An id without an entry gives undefined.
 */
export const NOTIFICATION_TYPE_ICONS: Readonly<Record<number, LucideIcon>> = {
  [T.ProgramActivated]: CalendarCheck,
  [T.ProgramExpired]: CalendarClock,
  [T.ProgramExpirationWarning]: CalendarClock,
  [T.MacrosUpdated]: Apple,
  [T.FirstDiaryEntryLogged]: Apple,
  [T.CheckInFeedback]: MessageSquare,
  [T.WorkoutFeedback]: MessageSquare,
  [T.CheckInSubmitted]: ClipboardCheck,
  [T.QuestionnaireSubmitted]: ListTodo,
  [T.MissedWorkout]: BatteryLow,
  [T.OverdueCheckIn]: Clock,
  [T.Inactivity]: Moon,
  [T.LowCompliance]: TrendingDown,
  [T.DeloadInitiated]: TrendingDown,
  [T.DailyMacroDeviationDetected]: TrendingDown,
  [T.CheckInPending]: ClipboardList,
  [T.MultipleCheckInsMissed]: ClipboardX,
  [T.WorkoutCompleted]: Dumbbell,
  [T.ClientRegistered]: UserPlus,
  [T.FoodDiaryWeeklyCompliance]: Salad,
}

/**
 * A general icon for ids that the table above does not contain.
 */
export const DEFAULT_NOTIFICATION_ICON = Bell

/*
 * Gives every notification type its icon and background colour in a single entry, so one lookup
 * yields all that is needed to draw the mark. The record is keyed by the whole enum, so a type
 * added there does not compile until it has an entry here. The pair need not be unique: both
 * feedback types are MessageSquare on accent, while CalendarClock is an error for an expired
 * program and a warning for an expiration warning.
 */
import {
  Apple,
  BatteryLow,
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

interface KindOfNews {
  icon: LucideIcon
  /** The background colour of the white icon. */
  colour: string
}

/**
 * CSS class names, written whole and not assembled from parts. `bg-success` has a single use and
 * stands directly in its entry.
 */
const ACCENT = 'bg-accent'
const ERROR = 'bg-error'
const WARNING = 'bg-warning'

const T = NotificationType

/** Icon and colour of each notification type for trainers. */
export const NEWS: Readonly<Record<NotificationType, KindOfNews>> = {
  [T.ProgramActivated]: { icon: CalendarCheck, colour: ACCENT },
  [T.ProgramExpired]: { icon: CalendarClock, colour: ERROR },
  [T.MacrosUpdated]: { icon: Apple, colour: WARNING },
  [T.CheckInFeedback]: { icon: MessageSquare, colour: ACCENT },
  [T.CheckInSubmitted]: { icon: ClipboardCheck, colour: ACCENT },
  [T.QuestionnaireSubmitted]: { icon: ListTodo, colour: ACCENT },
  [T.MissedWorkout]: { icon: BatteryLow, colour: WARNING },
  [T.OverdueCheckIn]: { icon: Clock, colour: ERROR },
  [T.Inactivity]: { icon: Moon, colour: ERROR },
  [T.LowCompliance]: { icon: TrendingDown, colour: WARNING },
  [T.ProgramExpirationWarning]: { icon: CalendarClock, colour: WARNING },
  [T.CheckInPending]: { icon: ClipboardList, colour: ACCENT },
  [T.MultipleCheckInsMissed]: { icon: ClipboardX, colour: ERROR },
  [T.WorkoutCompleted]: { icon: Dumbbell, colour: ACCENT },
  [T.DeloadInitiated]: { icon: TrendingDown, colour: ACCENT },
  [T.WorkoutFeedback]: { icon: MessageSquare, colour: ACCENT },
  [T.ClientRegistered]: { icon: UserPlus, colour: ACCENT },
  [T.FirstDiaryEntryLogged]: { icon: Apple, colour: ACCENT },
  [T.DailyMacroDeviationDetected]: { icon: TrendingDown, colour: WARNING },
  [T.FoodDiaryWeeklyCompliance]: { icon: Salad, colour: 'bg-success' },
}

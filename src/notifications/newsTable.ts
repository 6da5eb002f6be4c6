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

import { pathTo } from '@/core/path'
import { NotificationType, type TrainerNotification } from '@/domain/notification'

type Related = Pick<TrainerNotification, 'relatedClientId' | 'relatedEntityId'>

interface KindOfNews {
  icon: LucideIcon
  /** Behind the white icon. */
  colour: string
  /** Where a trainer finds what it tells of; null when there is nothing to open. */
  findRoute: (related: Related) => string | null
}

const ACCENT = 'bg-accent'
const ERROR = 'bg-error'
const WARNING = 'bg-warning'

/** A tab of the client's card. */
const toTab =
  (tab: 'program' | 'checkins' | 'nutrition' | 'questionnaire' | '') =>
  ({ relatedClientId }: Related): string | null =>
    relatedClientId ? pathTo`/clients/${relatedClientId}` + (tab && `/${tab}`) : null

const PROGRAM = toTab('program')
const CHECK_INS = toTab('checkins')
const NUTRITION = toTab('nutrition')
const CLIENT = toTab('')

function toCheckIn(related: Related): string | null {
  const { relatedClientId, relatedEntityId } = related
  return relatedClientId && relatedEntityId
    ? pathTo`/clients/${relatedClientId}/checkins/${relatedEntityId}`
    : CHECK_INS(related)
}

const T = NotificationType

/** How trainers are shown each kind of news. */
export const NEWS: Readonly<Record<NotificationType, KindOfNews>> = {
  [T.ProgramActivated]: { icon: CalendarCheck, colour: ACCENT, findRoute: PROGRAM },
  [T.ProgramExpired]: { icon: CalendarClock, colour: ERROR, findRoute: PROGRAM },
  [T.MacrosUpdated]: { icon: Apple, colour: WARNING, findRoute: NUTRITION },
  [T.CheckInFeedback]: { icon: MessageSquare, colour: ACCENT, findRoute: () => null },
  [T.CheckInSubmitted]: { icon: ClipboardCheck, colour: ACCENT, findRoute: toCheckIn },
  [T.QuestionnaireSubmitted]: { icon: ListTodo, colour: ACCENT, findRoute: toTab('questionnaire') },
  [T.MissedWorkout]: { icon: BatteryLow, colour: WARNING, findRoute: PROGRAM },
  [T.OverdueCheckIn]: { icon: Clock, colour: ERROR, findRoute: CHECK_INS },
  [T.Inactivity]: { icon: Moon, colour: ERROR, findRoute: CLIENT },
  [T.LowCompliance]: { icon: TrendingDown, colour: WARNING, findRoute: PROGRAM },
  [T.ProgramExpirationWarning]: { icon: CalendarClock, colour: WARNING, findRoute: PROGRAM },
  [T.CheckInPending]: { icon: ClipboardList, colour: ACCENT, findRoute: CHECK_INS },
  [T.MultipleCheckInsMissed]: { icon: ClipboardX, colour: ERROR, findRoute: CHECK_INS },
  [T.WorkoutCompleted]: { icon: Dumbbell, colour: ACCENT, findRoute: PROGRAM },
  [T.DeloadInitiated]: { icon: TrendingDown, colour: ACCENT, findRoute: PROGRAM },
  [T.WorkoutFeedback]: { icon: MessageSquare, colour: ACCENT, findRoute: PROGRAM },
  [T.ClientRegistered]: { icon: UserPlus, colour: ACCENT, findRoute: CLIENT },
  [T.FirstDiaryEntryLogged]: { icon: Apple, colour: ACCENT, findRoute: NUTRITION },
  [T.DailyMacroDeviationDetected]: { icon: TrendingDown, colour: WARNING, findRoute: NUTRITION },
  [T.FoodDiaryWeeklyCompliance]: { icon: Salad, colour: 'bg-success', findRoute: NUTRITION },
}

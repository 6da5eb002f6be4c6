import { CalendarDays, Dumbbell, ListTodo, Settings, Users } from '@lucide/vue'

/** Shared by the navigation and the search. */
export const SECTION_ICONS = {
  clients: Users,
  programs: CalendarDays,
  exercises: Dumbbell,
  questionnaires: ListTodo,
  settings: Settings,
}

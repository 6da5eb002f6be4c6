import { CalendarDays, Dumbbell, ListTodo, Settings, Users } from '@lucide/vue'

/** Sections of the trainer's area look the same in the navigation and in the search. */
export const SECTION_ICONS = {
  clients: Users,
  programs: CalendarDays,
  exercises: Dumbbell,
  questionnaires: ListTodo,
  settings: Settings,
}

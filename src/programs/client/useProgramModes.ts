/*
 * Shows and changes two settings of a program, its schedule and its feedback mode, through one
 * shared `change`. The shown values come from the program, overlaid with those of a write on its
 * way, so a choice appears at once and falls back if it is refused.
 */
import { computed } from 'vue'

import { ClientFeedbackMode, splitIdFromName, type AssignedProgram } from '@/domain/program'
import type { ProgramSettings } from '@/domain/programRequests'
import { buildWeekdaysByDayId, ScheduleMode } from '@/domain/schedule'
import { toast } from '@/ui/toast'

import { useEditProgram } from '../mutations'

type Edit = ReturnType<typeof useEditProgram>

/** How a program is scheduled and how its client rates the sets. */
export function useProgramModes(getProgram: () => AssignedProgram) {
  // Two separate mutations give each setting its own error text and its own pending choice.
  const schedule = useEditProgram('Не удалось обновить расписание')
  const feedback = useEditProgram('Не удалось обновить режим')

  /** A choice shows while it is being saved. */
  const getCurrent = ({ isPending, variables }: Edit) => {
    // The id is compared because the getter may have moved on to another program, which must not
    // show this choice.
    const isOnItsWay = isPending.value && variables.value?.id === getProgram().id
    return { ...getProgram(), ...(isOnItsWay && variables.value?.data) }
  }

  function change(edit: Edit, changes: Partial<ProgramSettings>, success: string): void {
    const { id, name, split, clientFeedbackModeId } = getProgram()
    // The request needs the split's id, while the program holds its name. Without a match nothing
    // is sent.
    const splitId = splitIdFromName(split)
    if (!splitId) return void toast.error('Не удалось определить сплит программы')
    // `changes` comes last, so a new feedback mode replaces the current one.
    const data = { name, splitId, clientFeedbackModeId, ...changes }
    edit.mutate({ id, data }, { onSuccess: () => toast.success(success) })
  }

  return {
    scheduleMode: computed(() => getCurrent(schedule).scheduleModeId ?? ScheduleMode.Weekdays),
    feedbackMode: computed(
      () => getCurrent(feedback).clientFeedbackModeId ?? ClientFeedbackMode.Simple,
    ),
    /** Each change carries the other mode along, so they go one after the other. */
    isChanging: computed(() => schedule.isPending.value || feedback.isPending.value),

    changeSchedule(scheduleModeId: ScheduleMode): void {
      const program = getProgram()
      // A stored null is shown as weekdays but differs from it here, so choosing weekdays still
      // saves them.
      if (scheduleModeId === program.scheduleModeId) return
      const isByWeekdays = scheduleModeId === ScheduleMode.Weekdays
      const weekdaysByDayId = isByWeekdays ? buildWeekdaysByDayId(program) : null
      change(schedule, { scheduleModeId, weekdaysByDayId }, 'Расписание обновлено')
    },
    changeFeedback(clientFeedbackModeId: ClientFeedbackMode): void {
      if (clientFeedbackModeId === getProgram().clientFeedbackModeId) return
      change(feedback, { clientFeedbackModeId }, 'Режим обратной связи обновлён')
    },
  }
}

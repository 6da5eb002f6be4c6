import { computed } from 'vue'

import { ClientFeedbackMode, splitIdFromName, type Mesocycle } from '@/domain/program'
import type { ProgramSettings } from '@/domain/programRequests'
import { buildWeekdaysByDayId, ScheduleMode } from '@/domain/schedule'
import { announce } from '@/ui/announce'
import { toast } from '@/ui/toast'

import { useDaySchedules } from '../daySchedules'
import { useEditProgram } from '../mutations'
import type { ProgramScope } from '../plans'

/** Schedule and feedback mode of a program. */
export function useProgramModes(plans: ProgramScope, getProgram: () => Mesocycle) {
  const schedule = useEditProgram(plans, 'Не удалось обновить расписание')
  const feedback = useEditProgram(plans, 'Не удалось обновить режим')

  const daySchedules = useDaySchedules(plans)

  async function change(
    { mutateAsync: edit }: typeof schedule,
    changes: Partial<ProgramSettings>,
    success: string,
  ): Promise<boolean> {
    const { id: programId, name, split, clientFeedbackModeId } = getProgram()
    const splitId = splitIdFromName(split)
    if (!splitId) {
      toast.error('Не удалось определить сплит программы')
      return false
    }
    const data = { name, splitId, clientFeedbackModeId, ...changes }
    return announce(edit({ programId, data }), success)
  }

  return {
    scheduleMode: computed(() => getProgram().scheduleModeId ?? ScheduleMode.Weekdays),
    feedbackMode: computed(() => getProgram().clientFeedbackModeId ?? ClientFeedbackMode.Simple),

    async changeSchedule(scheduleModeId: ScheduleMode): Promise<void> {
      const program = getProgram()
      if (scheduleModeId === program.scheduleModeId) return
      const isByWeekdays = scheduleModeId === ScheduleMode.Weekdays
      daySchedules.remember(program)
      const weekdaysByDayId = isByWeekdays
        ? buildWeekdaysByDayId(daySchedules.recall(program))
        : null
      const changes = { scheduleModeId, weekdaysByDayId }
      const isChanged = await change(schedule, changes, 'Расписание обновлено')
      if (isChanged && !isByWeekdays) await daySchedules.restoreTimes(program)
    },
    async changeFeedback(clientFeedbackModeId: ClientFeedbackMode): Promise<void> {
      if (clientFeedbackModeId === getProgram().clientFeedbackModeId) return
      await change(feedback, { clientFeedbackModeId }, 'Режим обратной связи обновлён')
    },
  }
}

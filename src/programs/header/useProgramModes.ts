import { computed } from 'vue'

import { ClientFeedbackMode, splitIdFromName, type Mesocycle } from '@/domain/program'
import type { ProgramSettings } from '@/domain/programRequests'
import { buildWeekdaysByDayId, ScheduleMode } from '@/domain/schedule'
import { announce } from '@/ui/announce'
import { toast } from '@/ui/toast'

import { useEditProgram } from '../mutations'
import type { ProgramScope } from '../plans'

/** How a program is scheduled and how its client rates the sets. */
export function useProgramModes(plans: ProgramScope, getProgram: () => Mesocycle) {
  const schedule = useEditProgram(plans, 'Не удалось обновить расписание')
  const feedback = useEditProgram(plans, 'Не удалось обновить режим')

  async function change(
    { mutateAsync: edit }: typeof schedule,
    changes: Partial<ProgramSettings>,
    success: string,
  ): Promise<void> {
    const { id: programId, name, split, clientFeedbackModeId } = getProgram()
    const splitId = splitIdFromName(split)
    if (!splitId) return void toast.error('Не удалось определить сплит программы')
    const data = { name, splitId, clientFeedbackModeId, ...changes }
    await announce(edit({ programId, data }), success)
  }

  return {
    scheduleMode: computed(() => getProgram().scheduleModeId ?? ScheduleMode.Weekdays),
    feedbackMode: computed(() => getProgram().clientFeedbackModeId ?? ClientFeedbackMode.Simple),

    async changeSchedule(scheduleModeId: ScheduleMode): Promise<void> {
      const program = getProgram()
      if (scheduleModeId === program.scheduleModeId) return
      const isByWeekdays = scheduleModeId === ScheduleMode.Weekdays
      const weekdaysByDayId = isByWeekdays ? buildWeekdaysByDayId(program) : null
      await change(schedule, { scheduleModeId, weekdaysByDayId }, 'Расписание обновлено')
    },
    async changeFeedback(clientFeedbackModeId: ClientFeedbackMode): Promise<void> {
      if (clientFeedbackModeId === getProgram().clientFeedbackModeId) return
      await change(feedback, { clientFeedbackModeId }, 'Режим обратной связи обновлён')
    },
  }
}

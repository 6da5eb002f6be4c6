/*
 * Offers a program's schedule and feedback modes with a function to change each. Both send an edit
 * and announce its outcome, but a schedule change also saves the days' values on the device
 * beforehand and restores them afterwards.
 */
import { computed } from 'vue'

import { ClientFeedbackMode, type Mesocycle } from '@/domain/program'
import { buildWeekdaysByDayId, isFrequencySchedule, ScheduleMode } from '@/domain/schedule'
import { announce } from '@/ui/announce'

import { useDaySchedules } from '../daySchedules'
import { useEditProgram } from '../mutations'
import type { ProgramScope } from '../plans'

/** Schedule and feedback mode of a program. */
export function useProgramModes(plans: ProgramScope, getProgram: () => Mesocycle) {
  const { recall, remember, restoreTimes } = useDaySchedules(plans)
  const { mutateAsync: editSchedule } = useEditProgram(
    plans,
    'Не удалось обновить расписание',
    recall,
  )
  const { mutateAsync: editFeedback } = useEditProgram(plans, 'Не удалось обновить режим', recall)

  return {
    scheduleMode: computed(() => getProgram().scheduleModeId ?? ScheduleMode.Weekdays),
    feedbackMode: computed(() => getProgram().clientFeedbackModeId ?? ClientFeedbackMode.Simple),

    async changeSchedule(scheduleModeId: ScheduleMode): Promise<void> {
      const program = getProgram()
      // Compares with the stored mode, not the displayed default: a program without a mode still
      // sends Weekdays when that is chosen.
      if (scheduleModeId === program.scheduleModeId) return
      const isByWeekdays = scheduleModeId === ScheduleMode.Weekdays
      // Must come before the edit, which makes the service drop the values of the old mode.
      remember(program)
      // Remembered weekdays go along with the request, while sessions a week are restored by
      // separate requests after it.
      const weekdaysByDayId = isByWeekdays ? buildWeekdaysByDayId(recall(program)) : null
      const data = { scheduleModeId, weekdaysByDayId }
      const change = editSchedule({ programId: program.id, data })
      const isChanged = await announce(change, 'Расписание обновлено')
      if (isChanged && !isByWeekdays) {
        // Takes the program from before the edit, but reads the current mode anew before each
        // request, so switching back stops the restoring.
        await restoreTimes(program, () => isFrequencySchedule(getProgram()))
      }
    },
    async changeFeedback(clientFeedbackModeId: ClientFeedbackMode): Promise<void> {
      const { id: programId, clientFeedbackModeId: current } = getProgram()
      if (clientFeedbackModeId === current) return
      const change = editFeedback({ programId, data: { clientFeedbackModeId } })
      await announce(change, 'Режим обратной связи обновлён')
    },
  }
}

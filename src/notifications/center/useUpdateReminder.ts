import { sendSurely } from '@/core/lostAnswers'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { CheckinReminderSettings, MyCheckinSchedule } from '@/domain/checkinReminder'

import { clientNotificationsApi, type ReminderChange } from '../clientApi'
import { toReminderForm, toReminderSettings } from './reminderForm'

const { my } = queryKeys
const { getSchedules, updateReminder } = clientNotificationsApi

const describe = (settings: CheckinReminderSettings): string => JSON.stringify(settings)
const describeStored = (schedule: MyCheckinSchedule): string =>
  describe(toReminderSettings(schedule.frequencyId, toReminderForm(schedule)))

export const useUpdateReminder = () =>
  useWrite(
    (change: ReminderChange) =>
      sendSurely(
        () => updateReminder(change),
        getSchedules,
        (schedules) =>
          schedules.some(
            (schedule) =>
              schedule.id === change.scheduleId &&
              describeStored(schedule) === describe(change.data),
          ),
      ),
    () => [my.checkinSchedules(), my.dashboard()],
    'Не удалось сохранить расписание',
  )

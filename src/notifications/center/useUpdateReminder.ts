/*
 * Saves the reminder settings of one schedule and can tell, by reading the schedules again,
 * whether such a write took effect.
 */
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { CheckinReminderSettings, MyCheckinSchedule } from '@/domain/checkinReminder'

import { clientNotificationsApi } from '../clientApi'
import { toReminderForm, toReminderSettings } from './reminderForm'

const { my } = queryKeys
const { getSchedules, updateReminder } = clientNotificationsApi

const describe = (settings: CheckinReminderSettings): string => JSON.stringify(settings)
/**
 * The trip through the form gives the stored schedule the same key order and short time as
 * settings built by `toReminderSettings`. Without it, 09:30:00 and 09:30 would count as different.
 */
const describeStored = (schedule: MyCheckinSchedule): string =>
  describe(toReminderSettings(schedule.frequencyId, toReminderForm(schedule)))

export const useUpdateReminder = () =>
  useWrite({
    write: updateReminder,
    async wasDone({ scheduleId, data }) {
      const schedule = (await getSchedules()).find(({ id }) => id === scheduleId)
      return schedule !== undefined && describeStored(schedule) === describe(data)
    },
    listStale: () => [my.checkinSchedules(), my.dashboard()],
    failure: 'Не удалось сохранить расписание',
  })

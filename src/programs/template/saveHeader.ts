import type { QueryClient } from '@tanstack/vue-query'

import { sendSurely } from '@/core/lostAnswers'
import { queryKeys } from '@/core/queryKeys'
import { changeSettings } from '@/domain/planChanges'
import { SPLIT_NAMES, type ProgramTemplate } from '@/domain/program'
import type { TemplateSettings } from '@/domain/programRequests'
import { buildWeekdaysByDayId, ScheduleMode } from '@/domain/schedule'

import { inSettingsTurn } from '../settingsTurn'
import { templatesApi } from '../templatesApi'
import { isStored, type HeaderFields } from './header'

interface HeaderWrite {
  id: string
  header: HeaderFields
  /** Restores remembered weekdays after a change of the schedule mode. */
  recall: (template: ProgramTemplate) => ProgramTemplate
  /** Checked right before the request, which may have waited for others. */
  isNeeded?: () => boolean
}

/**
 * The service replaces the header as a whole. So unchanged fields are read from the service first, which
 * may have newer values than this device.
 */
export const saveHeader = (
  queryClient: QueryClient,
  { id, header, recall, isNeeded = () => true }: HeaderWrite,
): Promise<void> =>
  inSettingsTurn(async () => {
    if (!isNeeded()) return
    const template = await templatesApi.readTemplate(id)
    if (template) header.refresh(template)

    const sent = header.read()
    const isByWeekdays = template && sent.scheduleModeId === ScheduleMode.Weekdays
    const settings: TemplateSettings = {
      ...sent,
      weekdaysByDayId: isByWeekdays ? buildWeekdaysByDayId(recall(template)) : null,
    }
    await sendSurely(
      () => templatesApi.updateTemplate(id, settings),
      async () => {
        const stored = await templatesApi.readTemplate(id)
        return stored !== null && isStored(sent, stored)
      },
    )
    header.learn(sent)

    const queryKey = queryKeys.programs.templateDetail(id)
    await queryClient.cancelQueries({ queryKey }) // a running request may return the old state
    queryClient.setQueryData<ProgramTemplate>(
      queryKey,
      (known) =>
        known && {
          ...changeSettings(settings)(known),
          name: sent.name,
          split: SPLIT_NAMES[sent.splitId],
        },
    )
  })

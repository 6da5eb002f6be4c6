import { useQuery, useQueryClient } from '@tanstack/vue-query'

import { invalidate, useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewCheckinTemplate } from '@/domain/checkin'

import { checkinTemplatesApi } from './api'

const ALL_TEMPLATES = [queryKeys.checkinTemplates.all()]

export const useCheckinTemplateList = () =>
  useQuery({
    queryKey: queryKeys.checkinTemplates.list(),
    queryFn: ({ signal }) => checkinTemplatesApi.getTemplates(signal),
  })

export function useCheckinTemplateDetail(id: RecordId) {
  const queryClient = useQueryClient()
  return useQueryById(id, queryKeys.checkinTemplates.detail, async (templateId, signal) => {
    const template = await checkinTemplatesApi.getTemplate(templateId, signal)
    // The list by which somebody has come here doesn't know yet that it is gone.
    if (!template) invalidate(queryClient, [queryKeys.checkinTemplates.list()])
    return template
  })
}

export const useCreateCheckinTemplate = () =>
  useWrite(checkinTemplatesApi.createTemplate, () => ALL_TEMPLATES, 'Не удалось сохранить шаблон')

type CheckinTemplateChange = Omit<NewCheckinTemplate, 'name'> & { id: string }

/** What a template asks for; its name stays. */
export const useUpdateCheckinTemplate = () =>
  useWrite(
    ({ id, fields, measurementPointIds }: CheckinTemplateChange) =>
      Promise.all([
        checkinTemplatesApi.updateFields(id, fields),
        checkinTemplatesApi.configureMeasurementPoints(id, measurementPointIds),
      ]),
    () => ALL_TEMPLATES,
    'Не удалось сохранить шаблон',
  )

export const useDeleteCheckinTemplate = () =>
  useWrite(checkinTemplatesApi.deleteTemplate, () => ALL_TEMPLATES)

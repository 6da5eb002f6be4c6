import { useQuery } from '@tanstack/vue-query'

import { sendSurely } from '@/core/lostAnswers'
import { useListedRecord, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewCheckinTemplate } from '@/domain/checkin'

import { checkinTemplatesApi } from './api'
import { toContent, toValues } from './templates/values'

const ALL_TEMPLATES = [queryKeys.checkinTemplates.all()]

export const useCheckinTemplateList = () =>
  useQuery({
    queryKey: queryKeys.checkinTemplates.list(),
    queryFn: ({ signal }) => checkinTemplatesApi.getTemplates(signal),
  })

export const useCheckinTemplateDetail = (id: RecordId) =>
  useListedRecord(
    id,
    queryKeys.checkinTemplates.detail,
    checkinTemplatesApi.getTemplate,
    queryKeys.checkinTemplates.list(),
  )

export const useCreateCheckinTemplate = () =>
  useWrite(checkinTemplatesApi.createTemplate, () => ALL_TEMPLATES, null)

type CheckinTemplateChange = Omit<NewCheckinTemplate, 'name'> & { id: string }

/** Updates a template's fields; its name can't be changed. */
export const useUpdateCheckinTemplate = () =>
  useWrite(
    ({ id, ...content }: CheckinTemplateChange) =>
      sendSurely(
        () =>
          Promise.all([
            checkinTemplatesApi.updateFields(id, content.fields),
            checkinTemplatesApi.configureMeasurementPoints(id, content.measurementPointIds),
          ]),
        () => checkinTemplatesApi.getTemplate(id),
        (template) => JSON.stringify(toContent(toValues(template))) === JSON.stringify(content),
      ),
    () => ALL_TEMPLATES,
    'Не удалось сохранить шаблон',
  )

export const useDeleteCheckinTemplate = () =>
  useWrite(checkinTemplatesApi.deleteTemplate, () => ALL_TEMPLATES)

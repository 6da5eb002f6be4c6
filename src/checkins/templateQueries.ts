import { useQuery } from '@tanstack/vue-query'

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
  useWrite({
    write: checkinTemplatesApi.createTemplate,
    ifLost: 'looksItself',
    listStale: () => ALL_TEMPLATES,
    failure: null,
  })

type CheckinTemplateChange = Omit<NewCheckinTemplate, 'name'> & { id: string }

/** Updates a template's fields; its name can't be changed. */
export const useUpdateCheckinTemplate = () =>
  useWrite({
    async write({ id, fields, measurementPointIds }: CheckinTemplateChange) {
      await Promise.all([
        checkinTemplatesApi.updateFields(id, fields),
        checkinTemplatesApi.configureMeasurementPoints(id, measurementPointIds),
      ])
    },
    async wasDone({ id, ...content }) {
      const template = await checkinTemplatesApi.getTemplate(id)
      return (
        template !== null &&
        JSON.stringify(toContent(toValues(template))) === JSON.stringify(content)
      )
    },
    listStale: () => ALL_TEMPLATES,
    failure: 'Не удалось сохранить шаблон',
  })

export const useDeleteCheckinTemplate = () =>
  useWrite({
    write: checkinTemplatesApi.deleteTemplate,
    wasDone: async (id) => (await checkinTemplatesApi.getTemplate(id)) === null,
    listStale: () => ALL_TEMPLATES,
  })

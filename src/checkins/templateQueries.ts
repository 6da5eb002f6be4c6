/*
 * Reads, creates, updates and deletes check-in templates through cached queries and writes. Since
 * an answer may be lost, creating and updating can compare the stored template with what was sent.
 * Both sides are brought to one shape first, so ids and the order of points don't count as
 * differences. The writes name all template keys as stale.
 */
import { useQuery } from '@tanstack/vue-query'

import { isSame } from '@/core/isSame'
import { useNewRecord } from '@/core/newRecords'
import { useListedRecord, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { CheckinTemplate, NewCheckinTemplate } from '@/domain/checkin'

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

type CheckinTemplateContent = Omit<NewCheckinTemplate, 'name'>

/** The points have the order in which they were ticked, which the service needn't keep. */
const toComparable = ({ fields, measurementPointIds }: CheckinTemplateContent) => ({
  fields,
  measurementPointIds: measurementPointIds.toSorted((one, other) => one - other),
})

/**
 * Stored fields pass through toValues and toContent to lose their ids and be numbered from 1 by
 * position. Points [7, 2] equal [2, 7], as both are sorted.
 */
const holds = (template: CheckinTemplate | null, content: CheckinTemplateContent) =>
  template !== null && isSame(toComparable(toContent(toValues(template))), toComparable(content))

export const useCreateCheckinTemplate = () =>
  useWrite({
    write: useNewRecord({
      send: checkinTemplatesApi.createTemplate,
      toKey: queryKeys.checkinTemplates.list,
      list: () => checkinTemplatesApi.getTemplates(),
      // Name and field count come from the list, so a template is read in full only when both fit.
      isIt: async ({ id, name, fieldCount }, { name: sentName, ...content }) =>
        name === sentName &&
        fieldCount === content.fields.length &&
        holds(await checkinTemplatesApi.getTemplate(id), content),
    }),
    ifLost: 'looksItself',
    listStale: () => ALL_TEMPLATES,
    failure: 'Не удалось сохранить шаблон',
  })

type CheckinTemplateChange = CheckinTemplateContent & { id: string }

/** Updates a template's fields; its name can't be changed. */
export const useUpdateCheckinTemplate = () =>
  useWrite({
    async write({ id, fields, measurementPointIds }: CheckinTemplateChange) {
      // The requests run side by side, and one can succeed while the other fails; the check in
      // wasDone holds only if the stored template has both parts.
      await Promise.all([
        checkinTemplatesApi.updateFields(id, fields),
        checkinTemplatesApi.configureMeasurementPoints(id, measurementPointIds),
      ])
    },
    wasDone: async ({ id, ...content }) =>
      holds(await checkinTemplatesApi.getTemplate(id), content),
    listStale: () => ALL_TEMPLATES,
    failure: 'Не удалось сохранить шаблон',
  })

export const useDeleteCheckinTemplate = () =>
  useWrite({
    write: checkinTemplatesApi.deleteTemplate,
    ifLost: 'sendAgain',
    listStale: () => ALL_TEMPLATES,
  })

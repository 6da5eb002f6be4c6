import { useQuery } from '@tanstack/vue-query'

import { useListedRecord, useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewQuestionnaireTemplate } from '@/domain/questionnaire'

import { questionnairesApi } from './api'

const listStale = () => [queryKeys.questionnaires.all()]
const NOT_SAVED = 'Не удалось сохранить анкету'

export const useQuestionnaireTemplates = () =>
  useQuery({
    queryKey: queryKeys.questionnaires.templates(),
    queryFn: ({ signal }) => questionnairesApi.getTemplates(signal),
  })

export const useQuestionnaireTemplate = (id: RecordId) =>
  useListedRecord(
    id,
    queryKeys.questionnaires.templateDetail,
    questionnairesApi.getTemplate,
    queryKeys.questionnaires.templates(),
  )

export const useCreateQuestionnaireTemplate = () =>
  useWrite(questionnairesApi.createTemplate, listStale, NOT_SAVED)

export const useUpdateQuestionnaireTemplate = () =>
  useWrite(
    ({ id, data }: { id: string; data: NewQuestionnaireTemplate }) =>
      questionnairesApi.updateTemplate(id, data),
    listStale,
    NOT_SAVED,
  )

export const useDeleteQuestionnaireTemplate = () =>
  useWrite(questionnairesApi.deleteTemplate, listStale)

export const useQuestionnaireResponses = (clientId: RecordId) =>
  useQueryById(clientId, queryKeys.questionnaires.responses, questionnairesApi.getResponses)

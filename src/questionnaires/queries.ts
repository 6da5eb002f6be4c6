import { useQuery, useQueryClient } from '@tanstack/vue-query'

import { sendSurely } from '@/core/lostAnswers'
import {
  changeAnswer,
  useListedRecord,
  useQueryById,
  useWrite,
  type RecordId,
} from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { NewQuestionnaireTemplate, QuestionnaireTemplateSummary } from '@/domain/questionnaire'

import { questionnairesApi } from './api'
import { toContent, toValues } from './templates/values'

const listStale = () => [queryKeys.questionnaires.all()]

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
  useWrite(questionnairesApi.createTemplate, listStale, null)

export function useUpdateQuestionnaireTemplate() {
  const queryClient = useQueryClient()
  return useWrite(
    async ({ id, data }: { id: string; data: NewQuestionnaireTemplate }) => {
      await sendSurely(
        () => questionnairesApi.updateTemplate(id, data),
        () => questionnairesApi.getTemplate(id),
        (template) => JSON.stringify(toContent(toValues(template))) === JSON.stringify(data),
      )
      const news = { name: data.name, questionCount: data.questions.length }
      // Update the cached list at once, so that it shows the new name even on a slow connection.
      changeAnswer<QuestionnaireTemplateSummary[]>(
        queryClient,
        queryKeys.questionnaires.templates(),
        (list) =>
          list.map((template) => (template.id === id ? { ...template, ...news } : template)),
      )
    },
    listStale,
    'Не удалось сохранить анкету',
  )
}

export const useDeleteQuestionnaireTemplate = () =>
  useWrite(questionnairesApi.deleteTemplate, listStale)

export const useQuestionnaireResponses = (clientId: RecordId) =>
  useQueryById(clientId, queryKeys.questionnaires.responses, questionnairesApi.getResponses)

import { useQuery, useQueryClient } from '@tanstack/vue-query'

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
  useWrite({
    write: questionnairesApi.createTemplate,
    ifLost: 'looksItself',
    listStale,
    failure: null,
  })

export function useUpdateQuestionnaireTemplate() {
  const queryClient = useQueryClient()
  return useWrite({
    write: ({ id, data }: { id: string; data: NewQuestionnaireTemplate }) =>
      questionnairesApi.updateTemplate(id, data),
    async wasDone({ id, data }) {
      const template = await questionnairesApi.getTemplate(id)
      return (
        template !== null && JSON.stringify(toContent(toValues(template))) === JSON.stringify(data)
      )
    },
    whenDone({ id, data }) {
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
    failure: 'Не удалось сохранить анкету',
  })
}

export const useDeleteQuestionnaireTemplate = () =>
  useWrite({
    write: questionnairesApi.deleteTemplate,
    wasDone: async (id) => (await questionnairesApi.getTemplate(id)) === null,
    listStale,
  })

export const useQuestionnaireResponses = (clientId: RecordId) =>
  useQueryById(clientId, queryKeys.questionnaires.responses, questionnairesApi.getResponses)

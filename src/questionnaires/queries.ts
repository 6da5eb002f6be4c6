/*
 * Wraps the questionnaire requests in queries and writes around one cached list of templates,
 * which the writes declare stale through `listStale`. Creating and updating can compare the stored
 * template with what was sent, using `holds`, to learn whether a write got through. Deleting needs
 * no such comparison and is sent again.
 */
import { useQuery, useQueryClient } from '@tanstack/vue-query'

import { isSameContent } from '@/core/isSame'
import { useNewRecord } from '@/core/newRecords'
import {
  changeAnswer,
  useListedRecord,
  useQueryById,
  useWrite,
  type RecordId,
} from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type {
  NewQuestionnaireTemplate,
  QuestionnaireTemplate,
  QuestionnaireTemplateSummary,
} from '@/domain/questionnaire'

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

/**
 * Takes the stored template through `toValues` and `toContent`, so that its id and other fields
 * unknown to the form drop out before the comparison. Null, for a template that doesn't exist,
 * never matches.
 */
const holds = (template: QuestionnaireTemplate | null, content: NewQuestionnaireTemplate) =>
  template !== null && isSameContent(toContent(toValues(template)), content)

export const useCreateQuestionnaireTemplate = () =>
  useWrite({
    write: useNewRecord({
      send: questionnairesApi.createTemplate,
      toKey: queryKeys.questionnaires.templates,
      // The wrapper passes no arguments on, so nothing handed to `list` can end up as the abort
      // signal.
      list: () => questionnairesApi.getTemplates(),
      // The summary is checked first, so the full template is fetched only for likely matches: if
      // two questions were sent, a namesake with three is ruled out without a request.
      isIt: async ({ id, name, questionCount }, sent) =>
        name === sent.name &&
        questionCount === sent.questions.length &&
        holds(await questionnairesApi.getTemplate(id), sent),
    }),
    ifLost: 'looksItself',
    listStale,
    failure: 'Не удалось сохранить анкету',
  })

export function useUpdateQuestionnaireTemplate() {
  const queryClient = useQueryClient()
  return useWrite({
    write: ({ id, data }: { id: string; data: NewQuestionnaireTemplate }) =>
      questionnairesApi.updateTemplate(id, data),
    wasDone: async ({ id, data }) => holds(await questionnairesApi.getTemplate(id), data),
    whenDone({ id, data }) {
      // Built from the data that was sent, since `updateTemplate` resolves to nothing.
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

/**
 * Deleting twice leaves the same result as deleting once, so a repeat after a lost answer does no
 * harm.
 */
export const useDeleteQuestionnaireTemplate = () =>
  useWrite({
    write: questionnairesApi.deleteTemplate,
    ifLost: 'sendAgain',
    listStale,
  })

export const useQuestionnaireResponses = (clientId: RecordId) =>
  useQueryById(clientId, queryKeys.questionnaires.responses, questionnairesApi.getResponses)

/*
 * Ties each questionnaire request to the reader that fits its answer: a list, a JSON body, a body
 * or null, or no content. Ids go into paths through the `pathTo` tag, and the reads accept a
 * signal so that a caller can abort them.
 */
import { apiClient, readGone, readJson, readJsonOrNull, readList, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type {
  NewQuestionnaireTemplate,
  QuestionnaireResponses,
  QuestionnaireTemplate,
  QuestionnaireTemplateSummary,
} from '@/domain/questionnaire'

export const questionnairesApi = {
  getTemplates: (signal?: AbortSignal): Promise<QuestionnaireTemplateSummary[]> =>
    readList(apiClient.get('questionnaires/templates', { signal })),

  /** Null if the template doesn't exist. */
  getTemplate: (id: string, signal?: AbortSignal): Promise<QuestionnaireTemplate | null> =>
    readJsonOrNull(apiClient.get(pathTo`questionnaires/templates/${id}`, { signal })),

  // The result is `unknown`, so callers can't take the new id from it; after a lost answer the
  // record is looked up by its content.
  createTemplate: (template: NewQuestionnaireTemplate): Promise<unknown> =>
    readJson(apiClient.post('questionnaires/templates', { json: template })),

  updateTemplate: (id: string, template: NewQuestionnaireTemplate): Promise<void> =>
    readVoid(apiClient.put(pathTo`questionnaires/templates/${id}`, { json: template })),

  deleteTemplate: (id: string): Promise<void> =>
    readGone(apiClient.delete(pathTo`questionnaires/templates/${id}`)),

  getResponses: (clientId: string, signal?: AbortSignal): Promise<QuestionnaireResponses> =>
    readJson(apiClient.get(pathTo`questionnaires/responses/client/${clientId}`, { signal })),
}

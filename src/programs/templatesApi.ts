import { apiClient, readJson, readVoid, toSearchParams } from '@/core/http'
import type { PrescriptionSavePayload } from '@/domain/prescription'
import type { ProgramTemplate, TemplateSummary } from '@/domain/program'
import type {
  NewEntry,
  NewTemplate,
  NewTemplateExerciseGroup,
  NewTrainingDay,
  Page,
  TemplateFilters,
  TemplateSettings,
} from '@/domain/programRequests'

import { createPlanApi, planPaths, post, put } from './planApi'

const paths = planPaths('templates')

/** The trainer's templates. Some paths differ from those of clients' programs. */
export const templatesApi = {
  ...createPlanApi('templates'),

  getTemplates: (filters: TemplateFilters = {}): Promise<Page<TemplateSummary>> =>
    readJson(apiClient.get('templates', { searchParams: toSearchParams({ ...filters }) })),
  getTemplate: (id: string): Promise<ProgramTemplate> => readJson(apiClient.get(`templates/${id}`)),

  /** Gives the new template's id, as does the duplication. */
  createTemplate: (template: NewTemplate): Promise<string> => readJson(post('templates', template)),
  duplicateTemplate: (id: string, newName: string): Promise<string> =>
    readJson(post(`templates/${id}/duplicate`, { newName })),
  updateTemplate: (id: string, settings: TemplateSettings): Promise<void> =>
    readVoid(put(`templates/${id}`, settings)),
  deleteTemplate: (id: string): Promise<void> => readVoid(apiClient.delete(`templates/${id}`)),

  addTrainingDay: (id: string, day: NewTrainingDay): Promise<void> =>
    readVoid(post(`templates/${id}/days`, day)),
  /** Gives the new day's id. */
  duplicateTrainingDay: (id: string, dayId: string): Promise<string> =>
    readJson(post(`${paths.day(id, dayId)}/duplicate`)),
  /** The name alone leaves the schedule as it is. */
  updateTrainingDay: (
    id: string,
    dayId: string,
    day: NewTrainingDay | Pick<NewTrainingDay, 'name'>,
  ): Promise<void> => readVoid(put(paths.day(id, dayId), day)),

  addExercise: (id: string, dayId: string, entry: NewEntry): Promise<void> =>
    readVoid(post(`${paths.day(id, dayId)}/exercises`, entry)),
  removeExercise: (id: string, dayId: string, entryId: string): Promise<void> =>
    readVoid(apiClient.delete(paths.entry(id, dayId, entryId))),
  updateExercisePrescription: (
    id: string,
    dayId: string,
    entryId: string,
    prescription: PrescriptionSavePayload,
  ): Promise<void> => readVoid(put(paths.entry(id, dayId, entryId), prescription)),

  createGroup: (id: string, dayId: string, group: NewTemplateExerciseGroup): Promise<void> =>
    readVoid(post(`${paths.day(id, dayId)}/groups`, group)),
  dissolveGroup: (id: string, groupId: string): Promise<void> =>
    readVoid(apiClient.delete(`templates/${id}/groups/${groupId}`)),
  removeFromGroup: (id: string, dayId: string, groupId: string, entryId: string): Promise<void> =>
    readVoid(apiClient.delete(`${paths.group(id, dayId, groupId)}/exercises/${entryId}`)),
}

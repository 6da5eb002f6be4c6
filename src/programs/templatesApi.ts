/*
 * Maps each action on a template to one HTTP request and a reader for its answer. The common part
 * comes from createPlanApi and is spread first, so a member defined here replaces one of the same
 * name. Ids are put into addresses through pathTo or the shared path builders.
 */
import {
  apiClient,
  readGone,
  readJson,
  readJsonOrNull,
  readVoid,
  toSearchParams,
} from '@/core/http'
import { pathTo } from '@/core/path'
import type { PrescriptionSavePayload } from '@/domain/prescription'
import { ExerciseGroupType, type ProgramTemplate, type TemplateSummary } from '@/domain/program'
import type {
  NewExerciseGroup,
  NewTemplate,
  NewTrainingDay,
  Page,
  TemplateFilters,
  TemplateSettings,
} from '@/domain/programRequests'

import { createPlanApi, planPaths, post, put } from './planApi'

const paths = planPaths('templates')

/** Requests for templates. Some paths differ from those of programs. */
export const templatesApi = {
  ...createPlanApi('templates'),

  // Without filters an empty object is turned into search parameters.
  getTemplates: (filters: TemplateFilters = {}): Promise<Page<TemplateSummary>> =>
    readJson(apiClient.get('templates', { searchParams: toSearchParams({ ...filters }) })),
  /** Null for a deleted template. */
  getTemplate: (id: string, signal?: AbortSignal): Promise<ProgramTemplate | null> =>
    readJsonOrNull(apiClient.get(pathTo`templates/${id}`, { signal })),

  /** Never shares the answer of a running request. */
  readTemplate: (id: string): Promise<ProgramTemplate | null> =>
    readJsonOrNull(apiClient.get(pathTo`templates/${id}`, { cache: 'no-store' })),

  /** Like the duplication, resolves to the new template's id. */
  createTemplate: (template: NewTemplate): Promise<string> => readJson(post('templates', template)),
  // The name travels as newName in the body, and the id in the answer is that of the copy, not of
  // the source.
  duplicateTemplate: (id: string, newName: string): Promise<string> =>
    readJson(post(pathTo`templates/${id}/duplicate`, { newName })),
  // Resolves to nothing, so a caller that needs the stored state has to read the template again.
  updateTemplate: (id: string, settings: TemplateSettings): Promise<void> =>
    readVoid(put(pathTo`templates/${id}`, settings)),
  deleteTemplate: (id: string): Promise<void> =>
    readGone(apiClient.delete(pathTo`templates/${id}`)),

  // The new day's id isn't returned; it has to be found by reading the template.
  addTrainingDay: (id: string, day: NewTrainingDay): Promise<void> =>
    readVoid(post(pathTo`templates/${id}/days`, day)),

  // All three ids are needed, because the address names the template, the day and the entry.
  updateExercisePrescription: (
    id: string,
    dayId: string,
    entryId: string,
    prescription: PrescriptionSavePayload,
  ): Promise<void> => readVoid(put(paths.entry(id, dayId, entryId), prescription)),

  // The group is spread after the default type, so a typeId in it wins over Superset. As with a
  // new day, no id comes back.
  createGroup: (id: string, dayId: string, group: NewExerciseGroup): Promise<void> =>
    readVoid(
      post(pathTo`${paths.day(id, dayId)}/groups`, {
        typeId: ExerciseGroupType.Superset,
        ...group,
      }),
    ),
  /** The address doesn't contain the day, unlike that of programs. */
  dissolveGroup: (id: string, _dayId: string, groupId: string): Promise<void> =>
    readGone(apiClient.delete(pathTo`templates/${id}/groups/${groupId}`)),
}

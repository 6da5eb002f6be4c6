import { apiClient, readJson, readJsonOrNull, readList, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { SelfProgramHistoryItem, SelfTrainingProgram } from '@/domain/program'
import type {
  NewSelfProgram,
  NewTrainingDay,
  SelfTemplateAssignment,
} from '@/domain/programRequests'

import { createProgramApi, post } from './planApi'

/** Requests for the trainer's own programs. */
export const selfProgramsApi = {
  ...createProgramApi('my-training'),

  /** The active program or a draft; null if there is none. */
  getCurrent: async (signal?: AbortSignal): Promise<SelfTrainingProgram | null> =>
    (await readJson<SelfTrainingProgram | undefined>(apiClient.get('my-training', { signal }))) ??
    null,
  /** All own programs, the latest first. */
  getHistory: (): Promise<SelfProgramHistoryItem[]> =>
    readList(apiClient.get('my-training/history')),
  /** Null for a deleted program. */
  getById: (id: string, signal?: AbortSignal): Promise<SelfTrainingProgram | null> =>
    readJsonOrNull(apiClient.get(pathTo`my-training/${id}`, { signal })),

  // Creates a draft, and completes the current program.
  assignFromTemplate: (assignment: SelfTemplateAssignment): Promise<unknown> =>
    readJson(post('my-training/from-template', assignment)),
  createFromScratch: (program: NewSelfProgram): Promise<unknown> =>
    readJson(post('my-training/from-scratch', program)),

  addTrainingDay: (id: string, day: NewTrainingDay): Promise<void> =>
    readVoid(post(pathTo`my-training/${id}/days`, day)),

  activate: (id: string): Promise<void> =>
    readVoid(apiClient.put(pathTo`my-training/${id}/activate`)),
  complete: (id: string): Promise<void> => readVoid(post(pathTo`my-training/${id}/complete`)),
}

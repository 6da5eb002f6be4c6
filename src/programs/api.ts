/*
 * Gathers the requests for clients' programs in one object. The requests that `createProgramApi`
 * builds for the prefix `programs` come first, and the ones specific to these programs are added
 * after them, so a method of the same name here would replace the shared one. Each method pairs a
 * request with a reader, and the reader decides what the caller gets: a value, null, a list or
 * nothing.
 */
import {
  apiClient,
  readGone,
  readJson,
  readJsonOrNull,
  readList,
  readVoid,
  toSearchParams,
} from '@/core/http'
import { pathTo } from '@/core/path'
import type { AssignedProgram, ProgramListItem, ProgramSummary } from '@/domain/program'
import type {
  ArchiveFilters,
  NewProgram,
  NewTrainingDay,
  Page,
  ProgramCopy,
  ProgramPeriod,
  TemplateAssignment,
} from '@/domain/programRequests'

import { createProgramApi, post, put } from './planApi'

/** Requests for clients' programs. */
export const programsApi = {
  ...createProgramApi('programs'),

  // `signal` lets the caller cancel the request when the list is no longer needed.
  getForClient: (clientId: string, signal?: AbortSignal): Promise<ProgramSummary[]> =>
    readList(apiClient.get('programs', { searchParams: { clientId }, signal })),
  /** Null if the program was deleted. */
  getById: (id: string, signal?: AbortSignal): Promise<AssignedProgram | null> =>
    readJsonOrNull(apiClient.get(pathTo`programs/${id}`, { signal })),
  // With the defaults, 'active' asks for `programs/list?status=active&page=1&pageSize=20`.
  getByStatus: (
    status: 'active' | 'draft',
    page = 1,
    pageSize = 20,
  ): Promise<Page<ProgramListItem>> =>
    readJson(apiClient.get('programs/list', { searchParams: { status, page, pageSize } })),
  // Unset filters are dropped: `{ clientId: '', to: null, page: 1, pageSize: 12 }` gives
  // `?page=1&pageSize=12`, while `isPersonal: false` is sent.
  getArchive: (filters: ArchiveFilters): Promise<Page<ProgramListItem>> =>
    readJson(apiClient.get('programs/archive', { searchParams: toSearchParams({ ...filters }) })),

  // New programs are drafts. Resolves to the new program's id.
  assignFromTemplate: (assignment: TemplateAssignment): Promise<string> =>
    readJson(post('programs/from-template', assignment)),
  createFromScratch: (program: NewProgram): Promise<string> =>
    readJson(post('programs/from-scratch', program)),
  // The result is left as `unknown`, so callers can't take an id from it without checking.
  copyFromClientProgram: (copy: ProgramCopy): Promise<unknown> =>
    readJson(post('programs/copy-from-program', copy)),
  startNewMesocycle: (id: string, period: ProgramPeriod): Promise<string> =>
    readJson(post(pathTo`programs/${id}/new-mesocycle`, period)),

  // Rejects if the program is gone, unlike the removal of a day or exercise.
  activate: (id: string): Promise<void> => readVoid(post(pathTo`programs/${id}/activate`)),
  /** Resolves to the new template's id. */
  saveAsTemplate: (id: string, template: { templateName: string }): Promise<string> =>
    readJson(post(pathTo`programs/${id}/save-as-template`, template)),
  // Sends the version that the caller's copy of the program has, so pass the one last read.
  // `retry: 0` lets a failure reach the caller after a single attempt.
  setClientSubstitutionPolicy: (
    id: string,
    allowClientAdHocSubstitutions: boolean,
    concurrencyVersion: number,
  ): Promise<void> =>
    readVoid(
      apiClient.put(pathTo`programs/${id}/client-substitution-policy`, {
        json: { allowClientAdHocSubstitutions, concurrencyVersion },
        retry: 0,
      }),
    ),

  /** Resolves to the new day's id. */
  addTrainingDay: (id: string, day: NewTrainingDay): Promise<string> =>
    readJson(post(pathTo`programs/${id}/days`, day)),

  // A new comment needs the entry it belongs to; updating and deleting find it by its own id
  // within the program.
  addComment: (id: string, entryId: string, comment: { text: string }): Promise<void> =>
    readVoid(post(pathTo`programs/${id}/exercises/${entryId}/comments`, comment)),
  updateComment: (id: string, commentId: string, comment: { text: string }): Promise<void> =>
    readVoid(put(pathTo`programs/${id}/comments/${commentId}`, comment)),
  deleteComment: (id: string, commentId: string): Promise<void> =>
    readGone(apiClient.delete(pathTo`programs/${id}/comments/${commentId}`)),
}

/*
 * Wraps the HTTP calls behind program imports: checking and giving consent, starting an import,
 * and reading sessions and the program that results. Each call hands its pending response to a
 * reader that fits the expected answer, and shares the option that switches off retries, so
 * repeating a request is left to the callers.
 */
import { apiClient, readJson, readJsonOrNull, readList, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { AssignedProgram } from '@/domain/program'
import type { ImportAiState, ImportRequest, ImportSession } from '@/domain/programImport'

/** No automatic retries: polling repeats itself, and a repeated start would begin a second import. */
const ONCE = { retry: 0 }

export const programImportApi = {
  getImportAiState: (): Promise<ImportAiState> =>
    readJson(
      apiClient.get('programs/import-ai/state', { searchParams: { automatic: true }, ...ONCE }),
    ),
  acceptImportAiConsent: (): Promise<void> =>
    readVoid(
      apiClient.post('programs/import-ai/consent', { searchParams: { automatic: true }, ...ONCE }),
    ),
  startImportSession: (json: ImportRequest): Promise<{ sessionId: string }> =>
    readJson(apiClient.post('programs/imports', { json, ...ONCE })),
  getImportSession: (sessionId: string): Promise<ImportSession> =>
    readJson(apiClient.get(pathTo`programs/import-sessions/${sessionId}`, ONCE)),
  /** Null if the program was deleted since. */
  getImportedProgram: (programId: string): Promise<Pick<AssignedProgram, 'duration'> | null> =>
    readJsonOrNull(apiClient.get(pathTo`programs/${programId}`, ONCE)),
  // Asks for a page of five, so a caller that searches the answer, such as the check after a lost
  // start, can't count on older sessions being in it.
  listImportSessions: (clientId: string): Promise<ImportSession[]> =>
    readList(
      apiClient.get('programs/import-sessions', {
        searchParams: { clientId, pageSize: 5 },
        ...ONCE,
      }),
    ),
}

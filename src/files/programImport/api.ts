import { apiClient, readJson, readVoid } from '@/core/http'
import type { ImportAiState, ImportRequest, ImportSession } from '@/domain/programImport'

/** Whoever asks for these asks again by themselves, or must not start a thing twice. */
const ONCE = { retry: 0 }

export const programImportApi = {
  getAiState: (): Promise<ImportAiState> =>
    readJson(
      apiClient.get('programs/import-ai/state', { searchParams: { automatic: true }, ...ONCE }),
    ),
  acceptAiConsent: (): Promise<void> =>
    readVoid(
      apiClient.post('programs/import-ai/consent', { searchParams: { automatic: true }, ...ONCE }),
    ),
  start: (json: ImportRequest): Promise<{ sessionId: string }> =>
    readJson(apiClient.post('programs/imports', { json, ...ONCE })),
  getSession: (sessionId: string): Promise<ImportSession> =>
    readJson(apiClient.get(`programs/import-sessions/${sessionId}`, ONCE)),
  listSessions: (clientId: string): Promise<ImportSession[]> =>
    readJson(
      apiClient.get('programs/import-sessions', {
        searchParams: { clientId, pageSize: 5 },
        ...ONCE,
      }),
    ),
}

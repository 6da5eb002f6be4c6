import { apiClient, readJson, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { SafetyRelationship } from '@/domain/safety'

export interface SafetyReport {
  message: string
  clientId: string | null
  complaint: boolean
}

export const safetyApi = {
  get: (clientId: string, signal?: AbortSignal): Promise<SafetyRelationship> =>
    readJson(apiClient.get(pathTo`safety/relationships/${clientId}`, { signal })),

  /** Sets or lifts the signed-in user's own block. */
  setBlock: (clientId: string, blocked: boolean): Promise<void> =>
    readVoid(apiClient.put(pathTo`safety/relationships/${clientId}/block`, { json: { blocked } })),

  /** Resolves to the number of the support request. */
  report: (report: SafetyReport): Promise<{ id: string }> =>
    readJson(apiClient.post('safety/reports', { json: report })),
}

/*
 * Fetches the analytics summary from the service as typed JSON.
 */
import { apiClient, readJson } from '@/core/http'
import type { AnalyticsSummary } from '@/domain/analytics'

export const analyticsApi = {
  getAnalytics: (): Promise<AnalyticsSummary> => readJson(apiClient.get('analytics')),
}

/*
 * Asks the service for hits on a text, with a limit of five, and hands the abort signal to the
 * request.
 */
import { apiClient, readJson } from '@/core/http'
import type { GlobalSearchAnswer } from '@/domain/search'

const MOST_IN_CATEGORY = 5

export function fetchGlobalSearch(text: string, signal: AbortSignal): Promise<GlobalSearchAnswer> {
  const searchParams = { q: text, limit: MOST_IN_CATEGORY }
  return readJson(apiClient.get('search', { searchParams, signal }))
}

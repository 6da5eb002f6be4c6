import { apiClient, readJson } from '@/core/http'
import type { GlobalSearchAnswer } from '@/domain/search'

/** At most `limit` hits in each category. */
export function fetchGlobalSearch(
  text: string,
  limit = 5,
  signal?: AbortSignal,
): Promise<GlobalSearchAnswer> {
  return readJson(apiClient.get('search', { searchParams: { q: text, limit }, signal }))
}

import type { QueryClient, QueryKey } from '@tanstack/vue-query'

import { persistQueryByKey } from './queryPersistence'

/**
 * For a record that was deleted. What is still on screen must not ask for it again, and its page finds
 * nobody, also after a reload.
 */
export async function forgetRecord(
  queryClient: QueryClient,
  id: string,
  detailKey: QueryKey,
): Promise<void> {
  queryClient.removeQueries({ predicate: ({ queryKey }) => queryKey.includes(id) })
  queryClient.setQueryData(detailKey, null)
  await persistQueryByKey(detailKey, queryClient)
}

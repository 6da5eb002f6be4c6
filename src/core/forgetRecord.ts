import type { QueryClient, QueryKey } from '@tanstack/vue-query'

import { persistQueryByKey } from './queryPersistence'

/**
 * After a deletion: screens don't request the record again, and its page shows "not found" even after a
 * reload.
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

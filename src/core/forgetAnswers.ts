import type { Query, QueryClient, QueryKey } from '@tanstack/vue-query'

import { getPrefixOfScope, storage } from './queryPersistence'

/** Removes answers from the device and the cache, for example after a consent was withdrawn. */
export async function forgetAnswers(
  queryClient: QueryClient,
  isMeant: (queryKey: QueryKey) => boolean,
): Promise<void> {
  const predicate = ({ queryKey }: Query): boolean => isMeant(queryKey)
  await queryClient.cancelQueries({ predicate })
  const beginning = `${getPrefixOfScope()}-`
  const stored = (await storage.keys()).filter(
    (key) => key.startsWith(beginning) && isMeant(JSON.parse(key.slice(beginning.length))),
  )
  await Promise.all(stored.map(storage.removeItem))
  void queryClient.resetQueries({ predicate })
}

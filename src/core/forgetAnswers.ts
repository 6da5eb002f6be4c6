import type { Query, QueryClient, QueryKey } from '@tanstack/vue-query'

import { getPrefixOfScope, storage } from './queryPersistence'

/** Removes answers that nobody may keep any longer, from the device and from what is on screen. */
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

import type { Query, QueryKey } from '@tanstack/vue-query'

import { getIdentitySignal } from './identityChange'
import { getAppQueryClient } from './queryClient'
import { isUnanswered, openStoredFor, showStored } from './queryPersistence'
import { endsWithin } from './timeout'

/** A busy device must not keep a page closed. */
const PATIENCE = 200

/** The answer that the device has, with its age. */
const findStored = (query: Query): Promise<Query['state'] | undefined> =>
  new Promise((resolve) => {
    const finding = openStoredFor(query)?.retrieveQuery(query.queryHash, ({ state }) =>
      resolve(state),
    )
    void Promise.resolve(finding).then((data) => data === undefined && resolve(undefined))
  })

/** For a page that is about to open: it begins with what the device knows, and asks for news by itself. */
export async function restoreAnswers(queryKeys: readonly QueryKey[]): Promise<void> {
  const identity = getIdentitySignal()
  const queryClient = getAppQueryClient()
  const restore = async (queryKey: QueryKey): Promise<void> => {
    const query = queryClient.getQueryCache().build(queryClient, { queryKey })
    const state = isUnanswered(query) ? await findStored(query) : undefined
    if (!state || identity.aborted || !isUnanswered(query)) return
    showStored(query, state)
    query.setState({ isInvalidated: true })
  }
  await endsWithin(Promise.all(queryKeys.map(restore)), PATIENCE)
}

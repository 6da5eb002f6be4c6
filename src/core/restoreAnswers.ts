import type { Query, QueryKey } from '@tanstack/vue-query'

import { getIdentitySignal } from './identityChange'
import { getAppQueryClient } from './queryClient'
import { isUnanswered, openStoredFor, showStored } from './queryPersistence'
import { endsWithin } from './timeout'

/** Milliseconds after which a page opens without the stored answers, if the device is busy. */
const PATIENCE = 200

/** The stored answer and its age; undefined if there is none. */
const findStored = (query: Query): Promise<Query['state'] | undefined> =>
  new Promise((resolve) => {
    const finding = openStoredFor(query)?.retrieveQuery(query.queryHash, ({ state }) =>
      resolve(state),
    )
    void Promise.resolve(finding).then((data) => data === undefined && resolve(undefined))
  })

/** Call this before a page opens: it then begins with stored answers, and asks the service for new ones. */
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

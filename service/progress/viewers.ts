import type { ApiContext } from '../api/http'
import { queriedClient } from '../api/ownClient'
import { signedInClient } from '../api/people'
import { callerToday, clientToday } from '../api/request'
import type { ClientRow } from '../people'

interface Viewer {
  prefix: string
  clientOf: (context: ApiContext) => ClientRow
  todayOf: (context: ApiContext, client: ClientRow) => string
}

/** Trainers name the client; clients see the same of themselves. */
export const viewers: readonly Viewer[] = [
  { prefix: '', clientOf: queriedClient, todayOf: clientToday },
  { prefix: '/my', clientOf: signedInClient, todayOf: (context) => callerToday(context) },
]

import type { ApiContext } from '../api/http'
import { queriedClient, sendingClient } from '../api/ownClient'
import { signedInClient, signedInTrainer } from '../api/people'
import { callerToday, clientToday } from '../api/request'
import type { ClientRow } from '../people'

interface ClientViewer {
  prefix: string
  clientOf: (context: ApiContext) => ClientRow
  todayOf: (context: ApiContext, client: ClientRow) => string
}

/** Addresses of a client's progress: for the trainer, with the client's id, and for the client. */
export const clientViewers: readonly ClientViewer[] = [
  { prefix: '', clientOf: queriedClient, todayOf: clientToday },
  { prefix: '/my', clientOf: signedInClient, todayOf: (context) => callerToday(context) },
]

interface Viewer {
  prefix: string
  strength: string
  cardio: string
  /** The person whose progress is shown, with today's date in their time zone. */
  personOf: (context: ApiContext) => { id: string; today: string }
}

const ofTrainer: Viewer = {
  prefix: '/my-training/progress',
  strength: '/my-training/progress/strength',
  cardio: '/my-training/progress/cardio',
  personOf: (context) => ({ id: signedInTrainer(context).id, today: callerToday(context) }),
}

/** Addresses of a client's progress and of the trainer's own. */
export const viewers: readonly Viewer[] = [
  ...clientViewers.map(({ prefix, clientOf, todayOf }) => ({
    prefix,
    strength: `${prefix}/strength-progress`,
    cardio: `${prefix}/cardio-progress`,
    personOf(context: ApiContext) {
      const client = clientOf(context)
      return { id: client.id, today: todayOf(context, client) }
    },
  })),
  ofTrainer,
]

/** Addresses for recording one's own figures. */
export const recorders = [
  { prefix: '/my', recorderOf: sendingClient },
  { prefix: ofTrainer.prefix, recorderOf: signedInTrainer },
]

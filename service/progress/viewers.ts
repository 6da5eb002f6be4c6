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

/** Trainers name the client; clients see the same of themselves. */
export const clientViewers: readonly ClientViewer[] = [
  { prefix: '', clientOf: queriedClient, todayOf: clientToday },
  { prefix: '/my', clientOf: signedInClient, todayOf: (context) => callerToday(context) },
]

interface Viewer {
  prefix: string
  strength: string
  cardio: string
  /** Whose figures these are, and what day it is for them. */
  personOf: (context: ApiContext) => { id: string; today: string }
}

const ofTrainer: Viewer = {
  prefix: '/my-training/progress',
  strength: '/my-training/progress/strength',
  cardio: '/my-training/progress/cardio',
  personOf: (context) => ({ id: signedInTrainer(context).id, today: callerToday(context) }),
}

/** Trainers train too. */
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

/** Who writes down their own figures. */
export const recorders = [
  { prefix: '/my', recorderOf: sendingClient },
  { prefix: ofTrainer.prefix, recorderOf: signedInTrainer },
]

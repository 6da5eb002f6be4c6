import type { ApiContext } from '../api/http'
import { queriedClient } from '../api/ownClient'
import { signedInPerson } from '../api/people'
import type { Eater } from './foods'

/** Trainers find food for themselves here; they keep a diary too. */
export function signedInEater(context: ApiContext): Eater {
  const { client, trainer } = signedInPerson(context)
  return client
    ? { ownerId: client.id, practiceId: client.trainerId }
    : { ownerId: trainer.id, practiceId: trainer.id }
}

/** The client for whom a trainer looks for food. */
export function queriedEater(context: ApiContext): Eater {
  const client = queriedClient(context)
  return { ownerId: client.id, practiceId: client.trainerId }
}

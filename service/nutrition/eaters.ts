import type { ApiContext } from '../api/http'
import { queriedClient } from '../api/ownClient'
import { signedInPerson, signedInTrainer } from '../api/people'
import type { ClientRow } from '../people'
import type { Eater } from './foods'

export const eaterOf = ({ id, trainerId }: Pick<ClientRow, 'id' | 'trainerId'>): Eater => ({
  ownerId: id,
  practiceId: trainerId,
})

/** The signed-in trainer with their own diary. */
export function trainingEater(context: ApiContext): Eater {
  const { id } = signedInTrainer(context)
  return { ownerId: id, practiceId: id }
}

/** The signed-in client or trainer. */
export function signedInEater(context: ApiContext): Eater {
  const { client } = signedInPerson(context)
  return client ? eaterOf(client) : trainingEater(context)
}

/** The client named in the query of a trainer's search. */
export const queriedEater = (context: ApiContext): Eater => eaterOf(queriedClient(context))

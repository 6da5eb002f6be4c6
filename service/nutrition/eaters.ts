import type { ApiContext } from '../api/http'
import { queriedClient } from '../api/ownClient'
import { signedInPerson, signedInTrainer } from '../api/people'
import type { ClientRow } from '../people'
import type { Eater } from './foods'

export const eaterOf = ({ id, trainerId }: Pick<ClientRow, 'id' | 'trainerId'>): Eater => ({
  ownerId: id,
  practiceId: trainerId,
})

/** Trainers keep a diary too. */
export function trainingEater(context: ApiContext): Eater {
  const { id } = signedInTrainer(context)
  return { ownerId: id, practiceId: id }
}

/** Everybody finds food for themselves here, trainers as well. */
export function signedInEater(context: ApiContext): Eater {
  const { client } = signedInPerson(context)
  return client ? eaterOf(client) : trainingEater(context)
}

/** The client for whom a trainer looks for food. */
export const queriedEater = (context: ApiContext): Eater => eaterOf(queriedClient(context))

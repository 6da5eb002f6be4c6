/*
 * Finds the trainer or client behind the request's account. The `signedIn…` functions for profiles
 * throw 403 where there is none, while `findPerson` returns undefined.
 */
import type { Account } from '../accounts/accounts'
import { clientOf, trainerOf, type ClientRow, type Trainer } from '../people'
import { problem, type ApiContext } from './http'

/**
 * Counts on `signedInOnly` having run before.
 */
export function signedInAccount(context: ApiContext): Account {
  return context.get('account')
}

export function signedInTrainer(context: ApiContext): Trainer {
  const trainer = trainerOf(signedInAccount(context).id)
  if (!trainer) throw problem(403, { detail: 'Доступно только тренеру' })
  return trainer
}

export function signedInClient(context: ApiContext): ClientRow {
  const client = clientOf(signedInAccount(context).id)
  if (!client) throw problem(403, { detail: 'Доступно только клиенту' })
  return client
}

/**
 * The `never` fields let a check of `trainer` also settle the type of `client`.
 */
export type Person = { trainer: Trainer; client?: never } | { client: ClientRow; trainer?: never }

/**
 * An account with both profiles counts as a trainer.
 */
export function findPerson(account: Account): Person | undefined {
  const trainer = trainerOf(account.id)
  if (trainer) return { trainer }
  const client = clientOf(account.id)
  return client && { client }
}

export function signedInPerson(context: ApiContext): Person {
  const person = findPerson(signedInAccount(context))
  if (!person) throw problem(403, { detail: 'Профиль ещё не создан' })
  return person
}

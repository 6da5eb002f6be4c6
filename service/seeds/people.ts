/*
 * Stores the seeded trainers, their clients and the accounts with which they sign in. For each
 * trainer, seedPeople creates an account and the trainer's row, then passes the roster to
 * seedClient, which creates an account only for clients who have signed up. Everything else about
 * a client comes from the roster, from today's date or from a random generator seeded with the
 * client's key.
 */
import { ClientStatus } from '@/domain/client'

import { accounts, DEMO_PASSWORD_HASH } from '../accounts/accounts'
import { addDays } from '../dates'
import { idFor } from '../ids'
import { clients, trainers } from '../people'
import { portraitKey } from '../progress/seeds/pictures'
import { introProtocolOn } from './introProtocol'
import { clientId, trainerId, type Person } from './person'
import { createRandom } from './random'
import { rosters } from './roster'

/**
 * The email is only the part before the @. For a trainer who is also listed in athletes, joined
 * must be the same in both places, because goOn compares that number with the creation date stored
 * here.
 */
const trainerPeople = [
  { key: 'marina', email: 'trainer', firstName: 'Марина', lastName: 'Соболева', joined: 446 },
  { key: 'timur', email: 'trainer2', firstName: 'Тимур', lastName: 'Алиев', joined: 150 },
] as const

/** By default, the e-mail address begins with the person's key. */
const clientEmails: Record<string, string> = { anna: 'client', ilya: 'client2' }

/**
 * The .test domain is reserved for testing, so these addresses have no real mailboxes.
 */
const emailOf = (name: string): string => `${name}@palvano.test`

/**
 * The id is derived from the name, so names must differ between all accounts. They all share the
 * demo password.
 */
function seedAccount(
  name: string,
  person: Pick<Person, 'firstName' | 'lastName' | 'withoutScanner'>,
  isClient = false,
): string {
  const id = idFor('account', name)
  const { firstName, lastName = '', withoutScanner } = person
  const names = { firstName, lastName, email: emailOf(name) }
  accounts.put({ id, ...names, passwordHash: DEMO_PASSWORD_HASH, isClient, withoutScanner })
  return id
}

export function seedClient(person: Person, trainer: string, today: string): void {
  // Seeded with the key, so a client gets the same phone number and creation hour in each run.
  const random = createRandom(`client ${person.key}`)
  const { key, isDemo = false } = person
  const name = clientEmails[key] ?? key
  // Invited and demo clients have no account, and therefore no phone number or e-mail address
  // either.
  const hasSignedUp = person.statusId !== ClientStatus.Invited && !isDemo
  const accountId = hasSignedUp ? seedAccount(name, person, true) : null
  const isAway =
    person.statusId === ClientStatus.Paused || person.statusId === ClientStatus.Archived
  // Drawn even if there is no account, so that the creation hour below doesn't depend on whether
  // the person has signed up.
  const pairs = [random.integer(10, 99), random.integer(10, 99)]
  // With joined 30, the client is created 31 days ago and the intro workout took place 32 days
  // ago. An absence begins on the first day without records: stopped 10 gives nine days ago, and a
  // missing value gives today. It has no end date.
  clients.put({
    id: clientId(key),
    trainerId: trainer,
    accountId,
    firstName: person.firstName,
    lastName: person.lastName ?? null,
    statusId: person.statusId,
    goalId: person.goalId,
    levelId: person.levelId,
    age: person.age ?? null,
    height: person.height ?? null,
    startWeight: person.startWeight ?? null,
    contraindications: person.contraindications ?? [],
    tags: person.tags ?? [],
    phone: accountId ? `+7 900 000-${pairs.join('-')}` : null,
    email: accountId && emailOf(name),
    telegramUsername: person.telegram ? `${key}_palvano` : null,
    avatarKey: person.portrait ? portraitKey(key) : null,
    isDemo,
    timeZoneId: person.timeZone ?? null,
    introProtocol: person.hadIntro ? introProtocolOn(addDays(today, -person.joined - 2)) : null,
    trainerNote: person.note ?? null,
    absences: isAway ? [{ from: addDays(today, 1 - (person.stopped ?? 1)) }] : [],
    createdOnUtc: `${addDays(today, -person.joined - 1)}T${random.integer(10, 17)}:20:00.000Z`,
  })
}

export function seedPeople(today: string): void {
  // The key, e-mail name and day count are taken out here, so that names holds only what can be
  // spread into the trainer's row.
  for (const { key, email, joined, ...names } of trainerPeople) {
    const id = trainerId(key)
    trainers.put({
      id,
      accountId: seedAccount(email, names),
      ...names,
      email: emailOf(email),
      avatarKey: key === 'marina' ? portraitKey(key) : null,
      telegramUsername: key === 'marina' ? 'marina_palvano' : null,
      onboardingTourCompleted: key === 'marina',
      isChecklistArchived: key === 'marina',
      createdOnUtc: `${addDays(today, -joined)}T08:15:00.000Z`,
    })
    for (const person of rosters[key]) seedClient(person, id, today)
  }
  // This account gets no trainer or client row here.
  seedAccount('new', { firstName: 'Никита', lastName: 'Новиков' })
}

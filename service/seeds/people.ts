import { accounts, DEMO_PASSWORD_HASH } from '../accounts/accounts'
import { addDays } from '../dates'
import { clients, trainers } from '../people'
import { portraitKey } from '../progress/seeds/pictures'
import { introProtocolOn } from './introProtocol'
import { clientId, trainerId, type Person } from './person'
import { createRandom, idFor } from './random'
import { rosters } from './roster'

const trainerPeople = [
  { key: 'marina', email: 'trainer', firstName: 'Марина', lastName: 'Соболева', joined: 240 },
  { key: 'timur', email: 'trainer2', firstName: 'Тимур', lastName: 'Алиев', joined: 150 },
] as const

/** Clients who can sign in; the others have signed up, but nobody knows their password. */
const clientEmails: Record<string, string> = { anna: 'client', ilya: 'client2' }

function seedAccount(email: string, firstName: string, lastName: string): string {
  const id = idFor('account', email)
  accounts.put({
    id,
    email: `${email}@palvano.test`,
    passwordHash: DEMO_PASSWORD_HASH,
    firstName,
    lastName,
  })
  return id
}

function accountOf({ key, firstName, lastName = '', statusId, isDemo }: Person): string | null {
  const email = clientEmails[key]
  if (email) return seedAccount(email, firstName, lastName)
  return statusId === 1 || isDemo ? null : idFor('account', key)
}

export function seedClient(person: Person, trainer: string, today: string): void {
  const random = createRandom(`client ${person.key}`)
  const { key, isDemo = false } = person
  const accountId = accountOf(person)
  const email = `${clientEmails[key] ?? key}@palvano.test`
  const pairs = [random.integer(10, 99), random.integer(10, 99)]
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
    email: accountId ? email : null,
    telegramUsername: person.telegram ? `${key}_palvano` : null,
    avatarKey: person.portrait ? portraitKey(key) : null,
    isDemo,
    timeZoneId: person.timeZone ?? null,
    introProtocol: person.hadIntro ? introProtocolOn(addDays(today, -person.joined - 2)) : null,
    trainerNote: person.note ?? null,
    createdOnUtc: `${addDays(today, -person.joined - 1)}T${random.integer(10, 17)}:20:00.000Z`,
  })
}

export function seedPeople(today: string): void {
  for (const { key, email, firstName, lastName, joined } of trainerPeople) {
    const id = trainerId(key)
    trainers.put({
      id,
      accountId: seedAccount(email, firstName, lastName),
      firstName,
      lastName,
      email: `${email}@palvano.test`,
      avatarKey: key === 'marina' ? portraitKey(key) : null,
      telegramUsername: key === 'marina' ? 'marina_palvano' : null,
      onboardingTourCompleted: key === 'marina',
      createdOnUtc: `${addDays(today, -joined)}T08:15:00.000Z`,
    })
    for (const person of rosters[key]) seedClient(person, id, today)
  }
  seedAccount('new', 'Никита', 'Новиков')
}

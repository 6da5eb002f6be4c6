/*
 * Fills the draft table with sample intro workouts at different stages. seedDraft layers its
 * values: general defaults first, then what the protocol implies, then the recorded data. Clients
 * who have an intro protocol get a converted draft that points back to them, so the clients must
 * be in their table before seedClientDrafts runs.
 */
import { ClientDraftStatus, type IntroProtocol } from '@/domain/client'

import { addDays } from '../dates'
import { idFor } from '../ids'
import { clients } from '../people'
import { introProtocolOn } from '../seeds/introProtocol'
import { trainerId } from '../seeds/person'
import { clientDrafts, type ClientDraftRow } from './drafts'

/**
 * These match the values that the route for new drafts starts with.
 */
const unknown = {
  age: null,
  height: null,
  startWeight: null,
  contraindications: [],
  goalId: 4,
  levelId: 1,
  trainerNote: null,
}

type Recorded = Pick<ClientDraftRow, 'firstName' | 'lastName'> & Partial<ClientDraftRow>

function seedDraft(key: string, trainer: string, protocol: IntroProtocol, recorded: Recorded) {
  const { startedOnUtc, completedOnUtc } = protocol
  clientDrafts.put({
    id: idFor('client-draft', key),
    trainerId: trainer,
    statusId: completedOnUtc ? ClientDraftStatus.Completed : ClientDraftStatus.InProgress,
    ...unknown,
    introProtocol: protocol,
    convertedClientId: null,
    createdOnUtc: startedOnUtc,
    completedOnUtc,
    convertedOnUtc: null,
    ...recorded,
  })
}

/** Intro workouts: one running, one completed, and those of people who have become clients. */
export function seedClientDrafts(today: string): void {
  const marina = trainerId('marina')
  const latest = introProtocolOn(addDays(today, -1))
  // Without a completion time and with only the first entry, yesterday's finished protocol becomes
  // a workout still in progress.
  const begun = { ...latest, completedOnUtc: null, entries: latest.entries.slice(0, 1) }
  seedDraft('polina', marina, begun, { firstName: 'Полина', lastName: null, age: 29 })
  seedDraft('roman', marina, introProtocolOn(addDays(today, -3)), {
    firstName: 'Роман',
    lastName: 'Гущин',
    age: 41,
    height: 184,
    startWeight: 96.5,
    contraindications: ['Грыжа L5–S1', 'Старый вывих плеча'],
    goalId: 2,
    trainerNote: 'Может только по утрам. Боится приседаний со штангой.',
  })
  for (const client of clients.all()) {
    // Inside the loop, trainerId is the client's own field and hides the imported function.
    const { id, trainerId, introProtocol, createdOnUtc } = client
    if (!introProtocol) continue
    const { firstName, lastName, age, height, startWeight, goalId, levelId } = client
    const person = { firstName, lastName, age, height, startWeight, goalId, levelId }
    // The client's id serves as the key for the draft's id, and the client's creation time as the
    // time of conversion.
    seedDraft(id, trainerId, introProtocol, {
      ...person,
      statusId: ClientDraftStatus.Converted,
      convertedClientId: id,
      convertedOnUtc: createdOnUtc,
    })
  }
}

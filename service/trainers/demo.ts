/*
 * Creates a trainer's demo client with programs, body data, nutrition and check-ins, and reports
 * whether it is ready. Creation runs within one call and notes its start time; the status is
 * worked out from that time on each request, without a timer. The demo client itself is recognised
 * by its flag and trainer.
 */
import { randomUUID } from 'node:crypto'

import type { DemoSeed } from '@/domain/demo'

import { checkInTemplates } from '../checkIns/checkIns'
import { seedCheckIns } from '../checkIns/seeds'
import { seedFirstTemplate } from '../checkIns/templateSeeds'
import { removeClient } from '../clients/removeClient'
import { seedDiary } from '../nutrition/seeds/diaries'
import { seedNutritionPlan } from '../nutrition/seeds/plans'
import { clients, type ClientRow, type Trainer } from '../people'
import { seedDemoPrograms } from '../programs/seeds'
import { seedSteps, seedWeights } from '../progress/seeds/body'
import { seedClient } from '../seeds/people'
import { rosters } from '../seeds/roster'
import { table, type Row } from '../store'

/** When trainers' demo clients were created, by the trainer's id. */
const demoSeeds = table<Row & { startedOnUtc: string }>('demoSeeds')

/**
 * In milliseconds, compared with a difference of Date.now() values.
 */
const SEEDING_TIME = 3000

const demoClientOf = (trainerId: string): ClientRow | undefined =>
  clients.find((client) => client.isDemo && client.trainerId === trainerId)

/** Replaces an existing demo client, so that the history ends today. */
export function createDemoClient(trainer: Trainer, today: string): void {
  // The former client is removed first, because demoClientOf returns the first match and could
  // otherwise still find the old one.
  const former = demoClientOf(trainer.id)
  if (former) removeClient(former.id)
  const character = rosters.marina.find(({ isDemo }) => isDemo)
  if (!character) return

  // The random suffix gives every recreated client a key of its own, though the character is the
  // same. The calls below all receive this person.
  const person = { ...character, key: `${character.key}-${randomUUID()}` }
  // An existing template of the trainer is reused; one is seeded only if there is none.
  const template =
    checkInTemplates.find(({ trainerId }) => trainerId === trainer.id) ??
    seedFirstTemplate(trainer.id)
  seedClient(person, trainer.id, today)
  seedDemoPrograms(person, trainer, today)
  seedWeights(person, today)
  seedSteps(person, today)
  seedNutritionPlan(person, today)
  seedDiary(person, today)
  seedCheckIns({ person, rhythm: 'weekly', template, today })
  demoSeeds.put({ id: trainer.id, startedOnUtc: new Date().toISOString() })
}

/** Reports "Seeding" for some seconds after the creation, as in production. */
export function demoStatus(trainerId: string): DemoSeed {
  const client = demoClientOf(trainerId)
  if (!client) return { status: 'Absent', clientId: null }
  // A client 2,999 ms after its start is still "Seeding", at 3,000 ms it is "Ready". Without a
  // stored start it is "Ready" at once. While seeding, the id is withheld although the client
  // exists.
  const startedOnUtc = demoSeeds.get(trainerId)?.startedOnUtc
  const isSeeding = startedOnUtc && Date.now() - Date.parse(startedOnUtc) < SEEDING_TIME
  return isSeeding
    ? { status: 'Seeding', clientId: null }
    : { status: 'Ready', clientId: client.id }
}

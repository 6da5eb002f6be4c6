/*
 * Continues the seeded records from an earlier day up to today, first for the clients and then for
 * the trainers who record their own training. The stored creation date shows how many days have
 * passed since the seeds were made, and the seeded person is shifted by that number before the
 * seed functions run again. Notifications come last, once for everybody.
 */
import { ClientStatus } from '@/domain/client'

import { goOnCheckIns } from '../checkIns/seeds'
import { daysBetween } from '../dates'
import { tellWhatHappened } from '../notifications/seeds'
import { seedDiary } from '../nutrition/seeds/diaries'
import { clients, trainers } from '../people'
import { goOnWithOwnTraining, goOnWithProgram } from '../programs/seeds'
import { seedMeasurements, seedSteps, seedWeights } from '../progress/seeds/body'
import { isBlocked } from '../safety/safety'
import { clientId, later, personId } from './person'
import { rosters } from './roster'
import { athletes } from './roster/trainers'

/** Adds records of the passed days for seeded people. Existing records and their dates stay unchanged. */
export function goOn(since: string, today: string): void {
  const days = { since, today }
  for (const seeded of Object.values(rosters).flat()) {
    const client = clients.get(clientId(seeded.key))
    // Clients who are no longer stored, aren't active or are blocked by either side get no new
    // records.
    if (client?.statusId !== ClientStatus.Active || isBlocked(client)) continue
    // Clients are created one day before the day that joined stands for, hence the - 1. With
    // joined 30 and seeds made five days ago, 36 days have passed since creation; 36 - 1 - 30
    // shifts the person by 5, which keeps breaks on their calendar days.
    const joined = daysBetween(client.createdOnUtc.slice(0, 10), today) - 1
    const person = later(seeded, joined - seeded.joined)
    goOnWithProgram(person, days)
    seedWeights(person, today, since)
    seedSteps(person, today, since)
    seedDiary(person, today, since)
    goOnCheckIns(person, client, since, today)
  }
  for (const seeded of athletes) {
    const trainer = trainers.get(personId(seeded))
    if (!trainer?.accountId) continue // deleted account
    // Nothing is subtracted here, because trainers are created exactly joined days before the
    // seeding.
    const joined = daysBetween(trainer.createdOnUtc.slice(0, 10), today)
    const person = later(seeded, joined - seeded.joined)
    goOnWithOwnTraining(trainer, days)
    seedWeights(person, today, since)
    seedMeasurements(person, today, since)
    seedDiary(person, today, since)
  }
  tellWhatHappened({ from: since, today })
}

/*
 * Alters the progress of three seeded people: one gets two years of weighings, one a gap in them,
 * and one workouts without heart rate and a photo in a further pose. Weighings and workouts must
 * be seeded before this runs, because the gap and the missing heart rates are made by changing
 * existing rows.
 */
import { addDays } from '../../dates'
import { idFor } from '../../ids'
import { clientId, type Person } from '../../seeds/person'
import { createRandom } from '../../seeds/random'
import { results } from '../../workouts/results'
import { doneOfType } from '../exerciseDays'
import { bodyWeights, idForDay, photos, recordWeight } from '../progress'
import { trueWeight } from './body'
import { figureKey } from './pictures'

const TWO_YEARS = 730
const CARDIO = 2
const ABS = 4

/** Daily weighings that began long before the client had a trainer. */
function weighDaily(person: Person, today: string): void {
  const client = clientId(person.key)
  const random = createRandom(`mornings ${person.key}`)
  for (let daysAgo = TWO_YEARS; daysAgo > 0; daysAgo--) {
    const date = addDays(today, -daysAgo)
    // Calculated before the check below, so that the noise drawn for a date doesn't depend on
    // which other days are skipped. A day that already has a weighing keeps it.
    const weight = Math.round((trueWeight(person, daysAgo) + random.noise(0.4)) * 10) / 10
    if (bodyWeights.get(idForDay(bodyWeights, client, date))) continue
    recordWeight(client, date, weight, `${date}T04:35:00.000Z`)
  }
}

function loseScales(person: Person, today: string, from: number, to: number): void {
  // Both ends are included: from 130 to 45 clears 86 days.
  for (let daysAgo = from; daysAgo >= to; daysAgo--) {
    const date = addDays(today, -daysAgo)
    bodyWeights.remove(idForDay(bodyWeights, clientId(person.key), date))
  }
}

/** Removes the heart rate from every third workout. */
function trainWithoutWatch(person: Person): void {
  const done = doneOfType(clientId(person.key), CARDIO)
  // Picks the second, fifth and eighth workout and so on, so the first keeps its heart rate.
  for (const { id, sets } of done.filter((_, index) => index % 3 === 1)) {
    results.update(id, { sets: sets.map((set) => ({ ...set, avgHr: null, maxHr: null })) })
  }
}

function tryAnotherPose({ key }: Person, today: string): void {
  photos.put({
    id: idFor('photo', key, ABS),
    clientId: clientId(key),
    storageKey: figureKey(key, ABS, 2),
    poseId: ABS,
    photoDate: addDays(today, -20),
  })
}

/** Data for rare states of charts and comparisons. */
export function seedRareProgress(people: readonly Person[], today: string): void {
  for (const person of people) {
    if (person.key === 'dmitry') weighDaily(person, today)
    if (person.key === 'ekaterina') loseScales(person, today, 130, 45)
    if (person.key === 'sergey') {
      trainWithoutWatch(person)
      tryAnotherPose(person, today)
    }
  }
}

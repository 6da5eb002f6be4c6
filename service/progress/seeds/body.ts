import type { MeasurementValue } from '@/domain/progress'

import { addDays } from '../../dates'
import { clientId, wasThere, type Person } from '../../seeds/person'
import { createRandom, idFor } from '../../seeds/random'
import { bodyWeights, dailySteps, dailyTargets } from '../progress'

const round = (value: number): number => Math.round(value * 10) / 10

/** The weight without the day's ups and downs: it moves fast at first and slower later. */
export function trueWeight(
  { startWeight = 65, weightChange = 0, joined }: Person,
  daysAgo: number,
) {
  const weeks = (joined - daysAgo) / 7
  return startWeight + weightChange * (weeks - weeks ** 2 / 160)
}

export function seedWeight(person: Person, today: string, daysAgo: number, weight: number): void {
  const recordedDate = addDays(today, -daysAgo)
  const id = idFor('weight', person.key, recordedDate)
  const createdOnUtc = `${recordedDate}T04:35:00.000Z`
  bodyWeights.put({ id, clientId: clientId(person.key), weight, recordedDate, createdOnUtc })
}

/** Yesterday is the last day: today's figures are for the person who tries the application. */
export function seedWeights(person: Person, today: string): void {
  if (person.startWeight === undefined) return
  const random = createRandom(`weights ${person.key}`)
  for (let daysAgo = person.joined; daysAgo > 0; daysAgo--) {
    const weighed = random.chance((person.diligence ?? 0) * 0.6)
    const water = random.noise(0.4) + Math.sin(daysAgo / 4.5) * 0.25
    if (!weighed || !wasThere(person, daysAgo)) continue
    seedWeight(person, today, daysAgo, round(trueWeight(person, daysAgo) + water))
  }
}

export function seedSteps(person: Person, today: string): void {
  if (!person.steps) return
  const { target, comment = null } = person.steps
  const client = clientId(person.key)
  dailyTargets.put({ id: client, targetSteps: target, trainerComment: comment })
  const random = createRandom(`steps ${person.key}`)
  for (let daysAgo = Math.min(person.joined, 120); daysAgo > 0; daysAgo--) {
    const recordedDate = addDays(today, -daysAgo)
    const stepsCount = Math.round(target * Math.max(0.2, 0.98 + random.noise(0.28)))
    if (!random.chance(person.diligence ?? 0) || !wasThere(person, daysAgo)) continue
    const id = idFor('steps', person.key, recordedDate)
    dailySteps.put({ id, clientId: client, recordedDate, stepsCount })
  }
}

/** Girths as shares of the height, for a body mass index of 22. */
const GIRTHS: Record<number, number> = {
  1: 0.54,
  2: 0.43,
  3: 0.56,
  4: 0.17,
  5: 0.33,
  6: 0.21,
  7: 0.62,
  8: 0.2,
  9: 0.15,
}

export function measure(person: Person, daysAgo: number, points: number[]): MeasurementValue[] {
  const random = createRandom(`girths ${person.key} ${daysAgo}`)
  const height = person.height ?? 170
  const stoutness = Math.sqrt(trueWeight(person, daysAgo) / (22 * (height / 100) ** 2))
  return points.map((measurementPointId) => ({
    measurementPointId,
    value: round(height * (GIRTHS[measurementPointId] ?? 0.3) * stoutness + random.noise(0.3)),
  }))
}

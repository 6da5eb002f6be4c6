/*
 * Generates plausible weights, steps and girths for seeded people, from the day they joined up to
 * yesterday. Weights and girths both follow trueWeight, so they agree with each other. Each
 * generator fills only days without a figure, and a since date limits it to later days. Random
 * numbers are drawn before a day can be skipped, so skipping doesn't shift the numbers of the days
 * after it.
 */
import type { MeasurementValue } from '@/domain/progress'

import { addDays } from '../../dates'
import { clientId, personId, wasThere, type Person } from '../../seeds/person'
import { createRandom } from '../../seeds/random'
import {
  bodyWeights,
  dailySteps,
  dailyTargets,
  girthsOn,
  idForDay,
  recordMeasurements,
  recordSteps,
  recordWeight,
} from '../progress'

const round = (value: number): number => Math.round(value * 10) / 10

/** The weight without daily variation. It changes fast at first and slower later. */
export function trueWeight(
  { startWeight = 65, weightChange = 0, joined }: Person,
  daysAgo: number,
) {
  // The curve flattens out at 80 weeks, and the cap keeps it from turning back. With a start of 90
  // and a change of -0.5, it gives 75 after 40 weeks and 70 from week 80 on.
  const weeks = Math.min(80, (joined - daysAgo) / 7)
  return startWeight + weightChange * (weeks - weeks ** 2 / 160)
}

/** Ends yesterday, so that today's weight can be entered by hand. */
export function seedWeights(person: Person, today: string, since = ''): void {
  if (person.startWeight === undefined) return
  const owner = personId(person)
  const random = createRandom(`weights ${person.key}`)
  for (let daysAgo = person.joined; daysAgo > 0; daysAgo--) {
    const isWeighed = random.chance((person.diligence ?? 0) * 0.6)
    // Adds a slow wave of up to 0.25 either way, about 28 days long, to the daily noise.
    const water = random.noise(0.4) + Math.sin((person.joined - daysAgo) / 4.5) * 0.25
    const date = addDays(today, -daysAgo)
    if (!isWeighed || !wasThere(person, daysAgo) || date < since) continue
    if (bodyWeights.get(idForDay(bodyWeights, owner, date))) continue
    const weight = round(trueWeight(person, daysAgo) + water)
    // The time of creation is set to the day itself; otherwise recordWeight would take the moment
    // of seeding.
    recordWeight(owner, date, weight, `${date}T04:35:00.000Z`)
  }
}

export function seedSteps(person: Person, today: string, since = ''): void {
  if (!person.steps) return
  const { target, comment = null } = person.steps
  const client = clientId(person.key)
  // The target is written only on a full run, so a later run with since keeps a target changed
  // meanwhile.
  if (!since) dailyTargets.put({ id: client, targetSteps: target, trainerComment: comment })
  const random = createRandom(`steps ${person.key}`)
  for (let daysAgo = person.joined; daysAgo > 0; daysAgo--) {
    // A day never falls below a fifth of the target: 10000 gives at least 2000.
    const stepsCount = Math.round(target * Math.max(0.2, 0.98 + random.noise(0.28)))
    const isCounted = random.chance(person.diligence ?? 0)
    const date = addDays(today, -daysAgo)
    if (!isCounted || !wasThere(person, daysAgo) || date < since) continue
    if (!dailySteps.get(idForDay(dailySteps, client, date))) recordSteps(client, date, stepsCount)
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
  // At a given height, girth grows with the square root of weight. At 170 cm, 63.58 kg gives a
  // factor of 1 and 80 kg about 1.12, so point 1 goes from 91.8 to about 103 before noise.
  const stoutness = Math.sqrt(trueWeight(person, daysAgo) / (22 * (height / 100) ** 2))
  return points.map((measurementPointId) => ({
    measurementPointId,
    value: round(height * (GIRTHS[measurementPointId] ?? 0.3) * stoutness + random.noise(0.3)),
  }))
}

/** Monthly measurements of people who send no check-ins. */
export function seedMeasurements(person: Person, today: string, since = ''): void {
  const owner = personId(person)
  for (let daysAgo = person.joined; daysAgo > 0; daysAgo -= 28) {
    const date = addDays(today, -daysAgo)
    // Recording would by default replace the day's values for the same points, so days that have
    // some are left alone.
    if (date < since || girthsOn(owner, date).length > 0) continue
    recordMeasurements(owner, date, measure(person, daysAgo, [1, 2, 4, 7]))
  }
}

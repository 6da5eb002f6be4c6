/*
 * Creates the past records of the seeded people: weights, steps, nutrition, check-ins,
 * measurements and notifications. Poses, check-in templates, foods and kitchens come first,
 * followed by the records of each client and each training trainer. Seeds for rare cases follow
 * these regular records, and the notifications close the sequence.
 */
import { checkInTemplates } from '../checkIns/checkIns'
import { seedRareCheckIns } from '../checkIns/rareSeeds'
import { seedCheckIns } from '../checkIns/seeds'
import { seedCheckInTemplates, templateFor } from '../checkIns/templateSeeds'
import { seedNotifications } from '../notifications/seeds'
import { seedFoods } from '../nutrition/catalogue'
import { seedDiary } from '../nutrition/seeds/diaries'
import { seedKitchens } from '../nutrition/seeds/ownFoods'
import { seedNutritionPlan } from '../nutrition/seeds/plans'
import { seedMeasurements, seedSteps, seedWeights } from '../progress/seeds/body'
import { seedPoses } from '../progress/seeds/poses'
import { seedRareProgress } from '../progress/seeds/rare'
import { seedRareSessions } from '../workouts/seeds/rare'
import { rosters } from './roster'
import { athletes } from './roster/trainers'

/** Half a year of records. Call this after people and programs were seeded. */
export function seedHistory(today: string): void {
  seedPoses()
  seedCheckInTemplates(today)
  seedFoods()
  seedKitchens(today)
  for (const trainer of ['marina', 'timur'] as const) {
    for (const person of rosters[trainer]) {
      seedWeights(person, today)
      seedSteps(person, today)
      seedNutritionPlan(person, today)
      seedDiary(person, today)
      // A person can follow two rhythms at once, each with its own template; either may be
      // missing.
      for (const rhythm of [person.checkIns, person.alsoChecksIn]) {
        if (!rhythm) continue
        // Finds a template only if seedCheckInTemplates has already run, so that call must stay
        // above the loop.
        const template = checkInTemplates.get(templateFor(trainer, rhythm))
        seedCheckIns({ person, rhythm, template, today })
      }
    }
  }
  // Trainers get measurements here, but no steps or check-ins, since nobody coaches them in these
  // seeds.
  for (const trainer of athletes) {
    seedWeights(trainer, today)
    seedMeasurements(trainer, today)
    seedNutritionPlan(trainer, today)
    seedDiary(trainer, today)
  }
  seedRareSessions(today)
  seedRareCheckIns(today)
  seedRareProgress(rosters.marina, today)
  seedNotifications(today)
}

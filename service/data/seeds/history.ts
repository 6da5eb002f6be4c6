/*
 * Fills the tables with sample history for every person on the two trainers' rosters, counted back
 * from the given day.
 */
import { checkInTemplates } from '../checkIns'
import { poses } from '../progress'
import { seedSteps, seedWeights } from './body'
import { seedCheckIns } from './checkIns'
import { seedCheckInTemplates, templateFor } from './checkInTemplates'
import { seedNotifications } from './notifications'
import { seedNutritionPlan } from './nutrition'
import { rosters } from './roster'

/** Half a year of weights, steps, check-ins and news; people and programs come first. */
export function seedHistory(today: string): void {
  for (const [index, name] of ['Спереди', 'Сбоку', 'Сзади'].entries()) {
    // Poses are numbered from 1, and the number also serves as row id and display order.
    const poseId = index + 1
    poses.put({ id: String(poseId), poseId, name, displayOrder: poseId, trainerId: null })
  }
  // Has to run before the loop, which looks the templates up for each person's check-ins.
  seedCheckInTemplates(today)
  for (const trainer of ['marina', 'timur'] as const) {
    for (const person of rosters[trainer]) {
      seedWeights(person, today)
      seedSteps(person, today)
      seedNutritionPlan(person)
      // People whose roster entry names no rhythm get weekly check-ins.
      const { checkIns = 'weekly' } = person
      seedCheckIns(person, checkInTemplates.get(templateFor(trainer, checkIns)), today)
    }
  }
  seedNotifications(today)
}

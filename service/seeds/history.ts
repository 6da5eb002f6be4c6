import { checkInTemplates } from '../checkIns/checkIns'
import { seedCheckIns } from '../checkIns/seeds'
import { seedCheckInTemplates, templateFor } from '../checkIns/templateSeeds'
import { seedNotifications } from '../notifications/seeds'
import { seedNutritionPlan } from '../nutrition/seeds'
import { poses } from '../progress/progress'
import { seedSteps, seedWeights } from '../progress/seeds/body'
import { rosters } from './roster'

/** Half a year of weights, steps, check-ins and news; people and programs come first. */
export function seedHistory(today: string): void {
  for (const [index, name] of ['Спереди', 'Сбоку', 'Сзади'].entries()) {
    const poseId = index + 1
    poses.put({ id: String(poseId), poseId, name, displayOrder: poseId, trainerId: null })
  }
  seedCheckInTemplates(today)
  for (const trainer of ['marina', 'timur'] as const) {
    for (const person of rosters[trainer]) {
      seedWeights(person, today)
      seedSteps(person, today)
      seedNutritionPlan(person)
      const { checkIns = 'weekly' } = person
      seedCheckIns(person, checkInTemplates.get(templateFor(trainer, checkIns)), today)
    }
  }
  seedNotifications(today)
}

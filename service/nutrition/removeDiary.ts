/*
 * Deletes a person's nutrition records: `removeDiary` runs `removeEaten` first, then clears the
 * three tables whose rows carry an `ownerId`.
 */
import { diaryDays, diarySettings } from './diary'
import { favorites, foods } from './foods'
import { labelSessions } from './labels/sessions'
import { nutritionPlans } from './plans'
import { targets } from './targets'

/** Deletes a person's diary and targets. Their own foods stay. */
export function removeEaten(ownerId: string): void {
  for (const day of diaryDays.all()) if (day.ownerId === ownerId) diaryDays.remove(day.id)
  for (const { id, clientId } of targets.all()) if (clientId === ownerId) targets.remove(id)
  // Plans and settings are keyed by the person's id, so they need no scan.
  nutritionPlans.remove(ownerId)
  diarySettings.remove(ownerId)
}

export function removeDiary(ownerId: string): void {
  removeEaten(ownerId)
  // Shared foods have a null owner and therefore stay.
  for (const table of [favorites, foods, labelSessions]) {
    for (const row of table.all()) if (row.ownerId === ownerId) table.remove(row.id)
  }
}

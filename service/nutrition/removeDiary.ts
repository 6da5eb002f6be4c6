import { diaryDays, diarySettings } from './diary'
import { favorites, foods } from './foods'
import { labelSessions } from './labels/sessions'
import { nutritionPlans } from './plans'
import { targets } from './targets'

/** With the plan, its history and the foods that only this person had. */
export function removeDiary(ownerId: string): void {
  for (const table of [diaryDays, favorites, foods, labelSessions]) {
    for (const row of table.all()) if (row.ownerId === ownerId) table.remove(row.id)
  }
  for (const { id, clientId } of targets.all()) if (clientId === ownerId) targets.remove(id)
  nutritionPlans.remove(ownerId)
  diarySettings.remove(ownerId)
}

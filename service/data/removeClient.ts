/*
 * Deletes a client together with the rows that refer to them. The tables differ in how they point
 * to the client, so they are handled in groups: by a client id in the row, through the programs,
 * by a related client, and by the row's own id.
 */
import { programs } from '../programs/programs'
import { removeProgram } from '../programs/results'
import { checkIns, checkInSchedules } from './checkIns'
import { readMarks, trainerNotifications } from './notifications'
import { nutritionPlans } from './nutritionPlans'
import { clients } from './people'
import { bodyWeights, dailySteps, dailyTargets, measurements, photos } from './progress'
import { blocks } from './safety'

/** Removes a client for good, with everything recorded about them. */
export function removeClient(clientId: string): void {
  const ownRows = [
    bodyWeights,
    measurements,
    photos,
    dailySteps,
    checkIns,
    checkInSchedules,
    blocks,
  ]
  for (const table of ownRows) {
    for (const row of table.all()) if (row.clientId === clientId) table.remove(row.id)
  }
  for (const program of programs.filter((program) => program.clientId === clientId)) {
    removeProgram(program.id)
  }
  for (const { id, relatedClientId } of trainerNotifications.all()) {
    if (relatedClientId === clientId) trainerNotifications.remove(id)
  }
  // Rows here have the client's id as their own, so no search is needed. The client's row goes
  // last.
  for (const table of [dailyTargets, nutritionPlans, readMarks, clients]) table.remove(clientId)
}

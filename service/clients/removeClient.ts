/*
 * Deletes a client's rows from many tables, in groups that differ in how a row points to its
 * client. Some rows carry a `clientId`, notifications carry a `relatedClientId`, and a few tables
 * use the client's id as the row's own id. Programs and the diary go through their own removal
 * functions. A new table with client data has to join the fitting group, or its rows stay behind.
 */
import { attachments } from '../attachments/attachments'
import { checkIns, checkInSchedules } from '../checkIns/checkIns'
import { triages } from '../dashboard/triages'
import { importSessions } from '../imports/sessions'
import { invitations } from '../invitations/invitations'
import { notifications } from '../notifications/notifications'
import { silentTypes } from '../notifications/preferences'
import { removeDiary } from '../nutrition/removeDiary'
import { clients } from '../people'
import { programs } from '../programs/programs'
import { bodyWeights, dailySteps, dailyTargets, measurements, photos } from '../progress/progress'
import { questionnaireResponses, registrationPhotos } from '../questionnaires/questionnaires'
import { blocks } from '../safety/safety'
import { removeProgram } from '../workouts/results'

/** Removes a client for good, with everything recorded about them. */
export function removeClient(clientId: string): void {
  // Rows here have ids of their own, so they are found by `clientId`.
  const ownRows = [
    bodyWeights,
    measurements,
    photos,
    dailySteps,
    checkIns,
    checkInSchedules,
    blocks,
    triages,
    invitations,
    attachments,
    importSessions,
    questionnaireResponses,
  ]
  for (const table of ownRows) {
    for (const row of table.all()) if (row.clientId === clientId) table.remove(row.id)
  }
  for (const program of programs.filter((program) => program.clientId === clientId)) {
    removeProgram(program.id)
  }
  for (const { id, relatedClientId } of notifications.all()) {
    if (relatedClientId === clientId) notifications.remove(id)
  }
  removeDiary(clientId)
  // These are keyed by the client's id, so no search is needed. The client's own row goes last.
  for (const table of [dailyTargets, registrationPhotos, silentTypes, clients]) {
    table.remove(clientId)
  }
}

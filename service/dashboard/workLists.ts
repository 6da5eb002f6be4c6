/*
 * Finds what awaits the trainer for a single client: submitted check-ins, a program about to end,
 * or a long silence. Each exported function returns an array, empty if there is nothing to show,
 * so that a caller can flatten the results of many clients. The check-in entries also carry a
 * short hint put together from the weight, photos and answers.
 */
import type { TrainerDashboard } from '@/domain/trainerDashboard'

import { checkIns, type CheckInRow } from '../checkIns/checkIns'
import { countPresentDays } from '../clients/absences'
import { addDays, daysBetween } from '../dates'
import { fullName, type ClientRow } from '../people'
import { activeProgramOf } from '../programs/programs'
import { bodyWeights, datedRowsOf } from '../progress/progress'
import { isWatched } from './isWatched'
import { formatNumber } from './words'

const PROGRAM_ENDS_WITHIN_DAYS = 7
const QUIET_DAYS = 7

/** The weight change since the last weighing at least six days before the check-in. */
function describeWeightChange({ clientId, data }: CheckInRow, sentOn: string): string | null {
  // Relies on the weighings being sorted by date, oldest first. For a check-in sent on the 15th,
  // the latest weighing up to the 9th is taken.
  const former = datedRowsOf(bodyWeights, clientId).findLast(
    ({ recordedDate }) => recordedDate <= addDays(sentOn, -6),
  )
  if (!data?.weight || !former) return null
  const change = data.weight - former.weight
  if (Math.abs(change) < 0.1) return 'Вес прежний'
  return `Вес ${change < 0 ? '−' : '+'}${formatNumber(Math.abs(change))} кг`
}

function hintOf(checkIn: CheckInRow): string | null {
  const { data, submittedOnUtc } = checkIn
  if (!data || !submittedOnUtc) return null
  // The answer shown is the last one with something other than digits, so that a bare score such
  // as "7" is passed over. A full hint reads like "Вес +0,4 кг · 3 фото · Сплю хорошо"; parts that
  // are null or empty drop out, and if none are left the hint is null.
  const parts = [
    describeWeightChange(checkIn, submittedOnUtc.slice(0, 10)),
    data.photos.length > 0 ? `${data.photos.length} фото` : null,
    data.answers.findLast(({ answerText }) => /\D/.test(answerText))?.answerText,
  ]
  return parts.filter(Boolean).join(' · ') || null
}

/** The client's check-ins that the trainer hasn't reviewed yet. */
export function waitingCheckIns(client: ClientRow): TrainerDashboard['pendingCheckIns'] {
  return checkIns
    .filter(({ clientId, status }) => clientId === client.id && status === 'submitted')
    .map((checkIn) => ({
      checkInId: checkIn.id,
      clientId: client.id,
      clientName: fullName(client),
      dueDate: checkIn.dueDate,
      summaryHint: hintOf(checkIn),
    }))
}

export function expiringPrograms(
  client: ClientRow,
  today: string,
): TrainerDashboard['expiringPrograms'] {
  const program = activeProgramOf(client.id, today)
  if (!isWatched(client, today) || !program) return []
  // Zero on the program's last day, which is still listed.
  const daysRemaining = daysBetween(today, program.duration.endDate)
  if (daysRemaining > PROGRAM_ENDS_WITHIN_DAYS) return []
  const { id: programId, name: programName } = program
  return [
    { programId, programName, clientId: client.id, clientName: fullName(client), daysRemaining },
  ]
}

export function inactiveClients(
  client: ClientRow,
  lastRecords: ReadonlyMap<string, string>,
  today: string,
): TrainerDashboard['inactiveClients'] {
  if (!isWatched(client, today)) return []
  const joinedOn = client.createdOnUtc.slice(0, 10)
  // An empty text sorts before any date, so a client without records is measured from the day of
  // joining.
  const lastRecord = lastRecords.get(client.id) ?? ''
  const lastSeenOn = lastRecord > joinedOn ? lastRecord : joinedOn
  const daysInactive = countPresentDays(client, lastSeenOn, today)
  // Exactly seven days are still fine; the eighth puts the client on the list.
  if (daysInactive <= QUIET_DAYS) return []
  return [{ clientId: client.id, clientName: fullName(client), daysInactive }]
}

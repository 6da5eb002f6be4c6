/*
 * Finds the latest day on which each client recorded anything, from workout results to filled
 * diary days. Every source goes through `note`, which keeps the greater date per client, so the
 * order of the sources doesn't matter. Clients without records are missing from the map.
 */
import { checkIns } from '../checkIns/checkIns'
import { diaryDays, isFilled } from '../nutrition/diary'
import { programs } from '../programs/programs'
import { bodyWeights, dailySteps, measurements, photos } from '../progress/progress'
import type { ResultRow } from '../workouts/sessions'

/** The date of each client's last record of any kind. */
export function findLastRecords(
  results: ReadonlyMap<string, ResultRow[]>,
  today: string,
): ReadonlyMap<string, string> {
  const last = new Map<string, string>()
  const note = (clientId: string, date: string): void => {
    // ISO dates sort correctly as text: '2024-02-01' is greater than '2024-01-31'.
    if (date > (last.get(clientId) ?? '')) last.set(clientId, date)
  }
  for (const [programId, recorded] of results) {
    const clientId = programs.get(programId)?.clientId
    // Results whose program is gone or has no client belong to nobody here and are skipped.
    if (clientId) for (const { recordedDate } of recorded) note(clientId, recordedDate)
  }
  for (const { rows } of [bodyWeights, dailySteps, measurements]) {
    for (const { clientId, recordedDate } of rows.values()) note(clientId, recordedDate)
  }
  for (const { clientId, photoDate } of photos.rows.values()) note(clientId, photoDate)
  for (const { clientId, submittedOnUtc } of checkIns.rows.values()) {
    if (submittedOnUtc) note(clientId, submittedOnUtc.slice(0, 10))
  }
  for (const day of diaryDays.rows.values()) {
    if (day.date <= today && isFilled(day)) note(day.ownerId, day.date) // later days are planned, not recorded
  }
  return last
}

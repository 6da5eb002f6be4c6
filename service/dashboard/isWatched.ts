import { ClientStatus } from '@/domain/client'

import type { ClientRow } from '../people'
import { activeProgramOf } from '../programs/programs'

/** Clients with workouts, even if their status isn't "active" yet. */
export function isWatched({ id, statusId }: ClientRow, today: string): boolean {
  if (statusId === ClientStatus.Active) return true
  return statusId === ClientStatus.Registered && activeProgramOf(id, today) !== undefined
}

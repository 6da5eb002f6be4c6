import { ClientStatus } from '@/domain/client'

import type { ClientRow } from '../people'
import { activeProgramOf } from '../programs/programs'

/** Who trains, whether or not the trainer has moved them among the active clients. */
export function isWatched({ id, statusId }: ClientRow, today: string): boolean {
  if (statusId === ClientStatus.Active) return true
  return statusId === ClientStatus.Registered && activeProgramOf(id, today) !== undefined
}

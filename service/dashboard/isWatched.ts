import { ClientStatus } from '@/domain/client'

import type { ClientRow } from '../people'
import { activeProgramOf } from '../programs/programs'

/** Active clients, and newly registered ones who have a program already. */
export function isWatched({ id, statusId }: ClientRow, today: string): boolean {
  if (statusId === ClientStatus.Active) return true
  return statusId === ClientStatus.Registered && activeProgramOf(id, today) !== undefined
}

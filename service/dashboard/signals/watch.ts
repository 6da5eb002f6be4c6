import type { RedFlagSeverity } from '@/domain/redFlag'

import type { ClientHistory } from './history'

export interface Finding {
  severity: RedFlagSeverity
  description: string
  /** The page that shows the problem, relative to `/clients/<id>/`. */
  path: string
}

/**
 * Checks the state on the morning of `today`, ignoring later records, so that past days can be checked,
 * too.
 */
export type Watch = (history: ClientHistory, today: string) => Finding | null

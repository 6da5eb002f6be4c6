import type { RedFlagSeverity } from '@/domain/redFlag'

import type { ClientHistory } from './history'

export interface Finding {
  severity: RedFlagSeverity
  description: string
  /** Relative to the address of the client's card. */
  path: string
}

/**
 * Checks the state on the morning of `today`, ignoring later records, so that past days can be checked,
 * too.
 */
export type Watch = (history: ClientHistory, today: string) => Finding | null

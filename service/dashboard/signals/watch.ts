import type { RedFlagSeverity } from '@/domain/redFlag'

import type { ClientHistory } from './history'

export interface Finding {
  severity: RedFlagSeverity
  description: string
  /** Below the client's card. */
  path: string
}

/**
 * Tells what was wrong on the morning of a day, knowing only what had happened by then; so the past
 * of a signal can be told as well as its present.
 */
export type Watch = (history: ClientHistory, today: string) => Finding | null

/*
 * Merges the signal texts of three areas into one catalogue, sorted by number, and derives the
 * labels and anchors of its entries.
 */
import type { RedFlagType } from '@/domain/redFlag'

import { bodySignals } from './bodySignals'
import type { SignalText } from './content'
import { foodSignals } from './foodSignals'
import { trainingSignals } from './trainingSignals'

const SIGNALS: Readonly<Record<RedFlagType, SignalText>> = {
  ...trainingSignals,
  ...bodySignals,
  ...foodSignals,
}

export interface SignalCatalogEntry extends SignalText {
  type: string
}

export const SIGNAL_CATALOG: readonly SignalCatalogEntry[] = Object.entries(SIGNALS)
  .map(([type, text]) => ({ type, ...text }))
  .sort((a, b) => a.number - b.number)

/**
 * Two digits at least: 7 gives "07" and the anchor `signal-07`, 12 stays "12".
 */
export const formatSignalNumber = (number: number): string => String(number).padStart(2, '0')
export const toSignalAnchor = (number: number): string => `signal-${formatSignalNumber(number)}`

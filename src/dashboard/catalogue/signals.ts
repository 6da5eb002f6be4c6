import { bodySignals } from './bodySignals'
import type { SignalCatalogEntry } from './content'
import { foodSignals } from './foodSignals'
import { trainingSignals } from './trainingSignals'

export const SIGNAL_CATALOG: readonly SignalCatalogEntry[] = [
  ...trainingSignals,
  ...bodySignals,
  ...foodSignals,
].sort((a, b) => a.number - b.number)

export const formatSignalNumber = (number: number): string => String(number).padStart(2, '0')
export const toSignalAnchor = (number: number): string => `signal-${formatSignalNumber(number)}`

import type { Block } from '@/ui/content/blocks'

/** The urgency of a signal; it determines which share of the signal's weight counts. */
export type SignalMode = 'urgent' | 'attention' | 'note'

export interface SignalText {
  number: number
  kicker: string
  title: string
  mode: SignalMode
  badges: string[]
  meaning: Block[]
  triggers: Block[]
  todo: Block[]
}

import type { Block } from '@/ui/content/blocks'

/** How urgent a signal is, and so how much of its weight counts. */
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

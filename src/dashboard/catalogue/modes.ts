/*
 * Maps a signal's mode to the texts and colour classes it is shown with; the `Record` type makes a
 * new mode without an entry a type error.
 */
import type { SignalMode } from './content'

interface ModeLook {
  label: string
  /** The share of a signal's weight that counts. */
  share: string
  /**
   * Repeats the share in words, so both change together: "50%" goes with "Половина веса".
   */
  text: string
  colours: string
}

/** Sorted by urgency, the most urgent first. */
export const SIGNAL_MODES: Readonly<Record<SignalMode, ModeLook>> = {
  urgent: {
    label: 'Срочно',
    share: '100%',
    text: 'Сигнал берёт весь свой вес. Займитесь им сейчас.',
    colours: 'border-error/30 bg-error-dim text-error-ink',
  },
  attention: {
    label: 'Внимание',
    share: '50%',
    text: 'Половина веса. Загляните к клиенту на этой неделе.',
    colours: 'border-warning/35 bg-warning-dim text-warning-ink',
  },
  note: {
    label: 'Заметка',
    share: '0%',
    text: 'Только напоминание: индекс от него не растёт.',
    colours: 'border-accent/35 bg-accent-dim text-accent-ink',
  },
}

import { BUTTON_VARIANTS } from '../button'

const CARD_ROW = 'w-full px-3 hover:bg-fill -outline-offset-2'
/** Removes the frame of error messages, which would double that of the card. */
const CARD_PART =
  'px-3 pt-1 pb-4 [&_[role=alert]]:min-h-0 [&_[role=alert]]:border-0 [&_[role=alert]]:p-0'

/** Classes of the row and of the unfolded part. */
export const ROW_LOOKS = {
  /** In a card, with its state at the end of the line. */
  line: { row: `${CARD_ROW} min-h-12 py-1.5 font-medium`, part: CARD_PART },
  /** In a card, with its state on a line of its own. */
  twoLines: {
    row: `${CARD_ROW} min-h-14 py-2 font-semibold *:data-[slot=row-text]:flex-col`,
    part: CARD_PART,
  },
  /** Without a card, for rarely needed parts. */
  quiet: {
    row: 'w-full min-h-11 py-2 pr-3 text-ink-soft hover:text-ink -outline-offset-2',
    part: 'pb-4',
  },
  /** As a button, for several rows side by side. */
  button: { row: BUTTON_VARIANTS({ variant: 'outline' }), part: 'w-full' },
} as const

export type RowLook = keyof typeof ROW_LOOKS

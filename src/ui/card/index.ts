/*
 * Defines the parts of a card as plain elements with fixed classes.
 */
import { styled } from '../styled'

export const Card = styled(
  'div',
  'card',
  'flex flex-col gap-4 rounded-lg border bg-card py-4 text-ink shadow-sm',
)
/**
 * The second column exists only while the header contains a `card-action` slot, so that name must
 * stay the same as in `CardAction`.
 */
export const CardHeader = styled(
  'div',
  'card-header',
  'grid auto-rows-min grid-rows-[auto_auto] items-start gap-1 px-4 has-data-[slot=card-action]:grid-cols-[1fr_auto] [.border-b]:pb-4',
)
export const CardTitle = styled('h3', 'card-title', 'text-lg font-semibold')
export const CardAction = styled(
  'div',
  'card-action',
  'col-start-2 row-span-2 row-start-1 self-start justify-self-end',
)
export const CardContent = styled('div', 'card-content', 'px-4')

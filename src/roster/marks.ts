/*
 * Prepares the class strings of the list's badges when the module loads, so rows only look them up
 * by tone.
 */
import { ClientStatus } from '@/domain/client'
import { badgeVariants } from '@/ui/badge'
import { mergeClasses } from '@/ui/classes'

/**
 * Tighter badges below the `lg` breakpoint only.
 */
const SMALL = 'max-lg:px-0.75 max-lg:py-0 max-lg:text-2xs'

/**
 * The tint comes last, after the variant whose colours it is meant to replace.
 */
const tinted = (tint: string): string =>
  mergeClasses(badgeVariants({ variant: 'secondary' }), SMALL, tint)

/** Classes of the flat badges in the list, computed once for all rows. */
export const MARKS = {
  success: tinted('bg-success-dim text-success-ink'),
  warning: tinted('bg-warning-dim text-warning-ink'),
  info: tinted('bg-info-dim text-info-ink'),
  accent: tinted('bg-accent-dim text-accent-ink'),
  muted: tinted('bg-fill text-ink-soft'),
}
export type MarkTone = keyof typeof MARKS

/**
 * The `Record` type makes a new status without a tone a compile error.
 */
export const STATUS_TONES: Readonly<Record<ClientStatus, MarkTone>> = {
  [ClientStatus.Invited]: 'info',
  [ClientStatus.Registered]: 'accent',
  [ClientStatus.Active]: 'success',
  [ClientStatus.Paused]: 'warning',
  [ClientStatus.Archived]: 'muted',
}

/** The demo client's row. */
export const DEMO_LOOK = 'bg-accent-dim/40 outline -outline-offset-1 outline-control outline-dashed'

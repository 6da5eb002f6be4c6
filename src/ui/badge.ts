/*
 * Defines the classes of a badge: a shared base with outline and hard shadow, and variants that
 * add the colours. Some variants include `FLAT` to undo the outline and shadow; `FLAT_TINTS` holds
 * other colours for variants that would lose their contour without them.
 */
import { cva, type VariantProps } from 'class-variance-authority'

/**
 * The border turns transparent but keeps its width, so a flat badge takes the same space.
 */
export const FLAT = 'border-transparent shadow-none'

/**
 * The `[a&]` hover rules apply only when the badge itself is rendered as a link.
 */
export const badgeVariants = cva(
  [
    'frame inline-flex w-fit shrink-0 items-center justify-center gap-1 px-1.5 py-px shadow-hard-sm',
    'font-display text-xs font-semibold whitespace-nowrap',
    '[&>svg]:pointer-events-none [&>svg]:size-3 [&>svg]:shrink-0 [&>svg]:stroke-[2.5]',
  ],
  {
    variants: {
      variant: {
        default: [FLAT, 'bg-accent text-on-accent [a&]:hover:bg-accent-hover'],
        secondary: [FLAT, 'bg-fill text-ink-soft'],
        destructive: [FLAT, 'bg-error text-on-error'],
        outline: 'text-ink [a&]:hover:text-accent-ink',
        'nb-accent': 'bg-accent text-on-accent',
        'nb-neutral': 'bg-card text-ink',
        'nb-success': 'bg-success-dim text-success-ink',
        'nb-warning': 'bg-warning-dim text-warning-ink',
        'nb-info': 'bg-info-dim text-info-ink',
        'nb-danger': 'bg-error-dim text-error-ink',
      },
    },
    defaultVariants: { variant: 'default' },
  },
)

/**
 * `VariantProps` also admits null and undefined; they are removed so that the type can serve as a
 * record key.
 */
export type BadgeVariant = NonNullable<VariantProps<typeof badgeVariants>['variant']>

/** Tints for the flat form of the two variants that otherwise rely on their outline. */
export const FLAT_TINTS: Partial<Record<BadgeVariant, string>> = {
  'nb-neutral': 'bg-fill text-ink-soft',
  'nb-accent': 'bg-accent-dim text-accent-ink',
}

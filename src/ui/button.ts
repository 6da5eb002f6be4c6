/*
 * Defines the classes of buttons as a shared base combined with a variant for the look and a size,
 * and derives the types for both from that definition. Flat variants bring their own transition,
 * while outlined ones leave it to their `press-*` class. A separate click handler guards buttons
 * that lead to a next step.
 */
import { cva, type VariantProps } from 'class-variance-authority'

// Transitions for flat variants only; the `press-*` classes of the others define their own.
const FLAT =
  'rounded-md transition-[color,background-color,border-color,box-shadow,translate] duration-150'
const OUTLINED = 'font-display font-semibold'

/**
 * The minimum of 11 units (44px) gives fingers enough room below the `lg` breakpoint and beats
 * smaller heights: `sm` asks for 32px but becomes 44px there. Compound classes come last and are
 * only joined on, so `nb-cta` without a size carries both `h-9` and `h-11`; a later merge has to
 * keep the last one.
 */
export const BUTTON_VARIANTS = cva(
  [
    'inline-flex shrink-0 items-center justify-center gap-2 text-sm font-medium whitespace-nowrap',
    'min-h-11 min-w-11 lg:min-h-0 lg:min-w-0',
    'disabled:pointer-events-none disabled:opacity-50',
    'aria-disabled:pointer-events-none aria-disabled:opacity-50',
    'aria-invalid:border-error aria-invalid:outline-error',
    "[&_svg]:pointer-events-none [&_svg]:shrink-0 [&_svg:not([class*='size-'])]:size-4",
  ],
  {
    variants: {
      variant: {
        default: [FLAT, 'bg-accent text-on-accent shadow-sm hover:bg-accent-hover'],
        destructive: [FLAT, 'bg-error text-on-error outline-error hover:brightness-90'],
        outline: [FLAT, 'border border-border bg-card shadow-sm hover:bg-fill'],
        secondary: [FLAT, 'bg-fill text-ink hover:bg-fill/80'],
        ghost: [FLAT, 'hover:bg-fill'],
        link: [FLAT, 'text-accent-ink underline-offset-4 hover:underline'],
        'nb-cta': [OUTLINED, 'press-lg bg-accent text-on-accent hover:bg-accent-hover'],
        'nb-secondary': [OUTLINED, 'press-md bg-card text-ink hover:bg-fill'],
        'nb-chip': [OUTLINED, 'press-sm bg-card text-ink hover:bg-fill'],
      },
      size: {
        default: 'h-9 px-4 has-[>svg]:px-3',
        sm: 'h-8 gap-1.5 px-3 has-[>svg]:px-2.5',
        lg: 'h-12 px-6 has-[>svg]:px-4 lg:h-10',
        icon: 'size-9',
        'icon-sm': 'size-8',
        'icon-lg': 'size-12 lg:size-10',
        'nb-lg': 'h-11 px-5 text-sm has-[>svg]:px-4',
        'nb-md': 'h-10 px-4 text-sm has-[>svg]:px-3',
        'nb-sm': 'h-8 px-3 text-xs has-[>svg]:px-2.5',
      },
    },
    compoundVariants: [
      { variant: 'nb-cta', size: 'default', class: 'h-11 px-5 has-[>svg]:px-4' },
      { variant: 'nb-chip', size: 'default', class: 'px-3 text-xs has-[>svg]:px-2.5' },
    ],
    defaultVariants: { variant: 'default', size: 'default' },
  },
)

/**
 * Derived from the definition, so a new variant or size is accepted without changing the types.
 */
type ButtonVariants = VariantProps<typeof BUTTON_VARIANTS>
export type ButtonVariant = NonNullable<ButtonVariants['variant']>
export type ButtonSize = NonNullable<ButtonVariants['size']>

/** For "next" buttons: ignores the second click of a double click, which would skip a step. */
export function keepFromRepeating(event: MouseEvent): void {
  // `detail` counts successive clicks: 1 for the first, 2 for the second. Activation from the
  // keyboard gives 0 and passes. Handlers other than the native action must check
  // `defaultPrevented` themselves.
  if (event.detail > 1) event.preventDefault()
}

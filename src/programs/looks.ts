/** Classes of the small square with a number. */
export const NUMBER_MARK =
  'grid size-4.5 place-items-center rounded-sm bg-fill font-display text-2xs font-semibold text-ink-soft'

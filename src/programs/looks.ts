/** The small square for the number of a set or an alternative. */
export const NUMBER_MARK =
  'grid size-4.5 place-items-center rounded-sm bg-fill font-display text-2xs font-semibold text-ink-soft'

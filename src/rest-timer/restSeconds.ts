export const SHORTEST_REST = 5
export const LONGEST_REST = 3600

/** Moves the typed time into the allowed range. */
export const toRestSeconds = (typed: number | null): number =>
  Math.min(LONGEST_REST, Math.max(SHORTEST_REST, Math.round(typed ?? 0)))

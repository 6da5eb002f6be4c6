export const SHORTEST_REST = 5
export const LONGEST_REST = 3600

/** A rest that can be started, for whatever was typed. */
export const toRestSeconds = (typed: number | null): number =>
  Math.min(LONGEST_REST, Math.max(SHORTEST_REST, Math.round(typed ?? 0)))

import { REST_LIMITS } from '@/domain/figureLimits'

/** Moves the typed time into the allowed range. */
export const toRestSeconds = (typed: number | null): number =>
  Math.min(REST_LIMITS.max, Math.max(REST_LIMITS.min, Math.round(typed ?? 0)))

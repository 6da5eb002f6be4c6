export const clamp01 = (value: number): number => Math.min(1, Math.max(0, value))

/** 0 before `start`, 1 after `end`, linear in between. */
export const ramp = (value: number, start: number, end: number): number =>
  clamp01((value - start) / (end - start))

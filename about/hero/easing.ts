/**
 * Shapes a progress from 0 to 1 while keeping both ends: `easeOut` starts fast and turns 0.5 into
 * 0.875.
 */
export const easeOut = (t: number): number => 1 - (1 - t) ** 3

/**
 * Slow at both ends: 0.25 becomes about 0.16, and 0.5 stays 0.5.
 */
export const easeInOut = (t: number): number => t * t * (3 - 2 * t)

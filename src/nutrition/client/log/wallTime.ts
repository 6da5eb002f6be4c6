import { now, parseDateTime, toZoned } from '@internationalized/date'

/** What clock and calendar show where somebody lives: "2026-04-16T19:30". */
export type WallTime = string

export const readWallClock = (timeZone: string): WallTime => now(timeZone).toString().slice(0, 16)

export const toInstant = (time: WallTime, timeZone: string): string =>
  toZoned(parseDateTime(time), timeZone).toAbsoluteString()

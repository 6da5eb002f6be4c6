import {
  getLocalTimeZone,
  now,
  parseDateTime,
  setLocalTimeZone,
  toZoned,
} from '@internationalized/date'

// For the zone that it takes for the device's own, the library would read the device's clock, which
// people take along to another one.
setLocalTimeZone(getLocalTimeZone())

/** What clock and calendar show where somebody lives: "2026-04-16T19:30". */
export type WallTime = string

export const readWallClock = (timeZone: string): WallTime => now(timeZone).toString().slice(0, 16)

export const toInstant = (time: WallTime, timeZone: string): string =>
  toZoned(parseDateTime(time), timeZone).toAbsoluteString()

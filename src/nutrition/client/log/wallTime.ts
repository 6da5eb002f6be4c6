import {
  getLocalTimeZone,
  now,
  parseDateTime,
  setLocalTimeZone,
  toZoned,
} from '@internationalized/date'

// For the device's own zone the library uses the system's local time, which changes when people travel
// while the page is open. An explicit zone is always converted by its rules.
setLocalTimeZone(getLocalTimeZone())

/** Local date and time without a zone: "2026-04-16T19:30". */
export type WallTime = string

export const readWallClock = (timeZone: string): WallTime => now(timeZone).toString().slice(0, 16)

export const toInstant = (time: WallTime, timeZone: string): string =>
  toZoned(parseDateTime(time), timeZone).toAbsoluteString()

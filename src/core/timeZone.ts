declare global {
  /** Undefined in older browsers. */
  var Temporal: { Now: { timeZoneId: () => string } } | undefined
}

/** The device's time zone; null if the browser doesn't know it. */
export function getTimeZone(): string | null {
  try {
    // `Temporal` is faster than creating a first `Intl` format.
    const known = globalThis.Temporal?.Now.timeZoneId()
    return known || Intl.DateTimeFormat().resolvedOptions().timeZone || null
  } catch {
    return null
  }
}

/**
 * The time zone's name as the browser writes it. Null if it's missing or unknown: callers then use the
 * device's own.
 */
export function findTimeZone(name: string | null | undefined): string | null {
  if (!name) return null
  try {
    return new Intl.DateTimeFormat('ru', { timeZone: name }).resolvedOptions().timeZone
  } catch {
    return null
  }
}

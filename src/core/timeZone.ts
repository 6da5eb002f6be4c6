declare global {
  /** Older browsers don't have it. */
  var Temporal: { Now: { timeZoneId: () => string } } | undefined
}

/** As the device names it; null where the platform can't tell. */
export function getTimeZone(): string | null {
  try {
    // The first format takes a browser a while; its clock knows the zone at once.
    const known = globalThis.Temporal?.Now.timeZoneId()
    return known || Intl.DateTimeFormat().resolvedOptions().timeZone || null
  } catch {
    return null
  }
}

/** Null also for a zone that the platform doesn't know: the device's own serves in its place. */
export function findTimeZone(name: string | null | undefined): string | null {
  if (!name) return null
  try {
    return new Intl.DateTimeFormat('ru', { timeZone: name }).resolvedOptions().timeZone
  } catch {
    return null
  }
}

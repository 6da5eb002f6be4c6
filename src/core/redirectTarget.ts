/**
 * Where an address asks to go on, when that is a path of this application; else the start page.
 * Browsers read "\" as "/" and drop tabs, so only a resolved address tells whose it is.
 */
export function readRedirectTarget(value: unknown): string {
  if (typeof value !== 'string' || !value.startsWith('/')) return '/'
  try {
    const { origin, pathname, search, hash } = new URL(value, location.origin)
    const staysHere = origin === location.origin && !pathname.startsWith('//')
    return staysHere ? pathname + search + hash : '/'
  } catch {
    return '/'
  }
}

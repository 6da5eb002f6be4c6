/**
 * The path to open after signing in, or the start page if the value leads to another site. Checks the
 * resolved URL: browsers treat "\" as "/" and ignore tabs.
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

import { settings } from '@/core/settings'

/**
 * Whether the identity server has sent the person back with this address: it is an answer, not a page.
 * It leads back from a sign-out by "logout-callback".
 */
export function isCallbackUrl(url: unknown, host = 'callback'): url is string {
  if (typeof url !== 'string') return false
  const scheme = `${settings.urlScheme}://`
  const rest = url.slice(scheme.length)
  return (
    url.slice(0, scheme.length).toLowerCase() === scheme.toLowerCase() &&
    rest.startsWith(host) &&
    /^(\?[^#]*)?$/.test(rest.slice(host.length))
  )
}

import { settings } from '@/core/settings'

/** The identity server's answer to a sign-in, not the address of a page. */
export function isCallbackUrl(url: unknown): url is string {
  if (typeof url !== 'string') return false
  const { urlScheme } = settings
  const isOurs = url.slice(0, urlScheme.length).toLowerCase() === urlScheme.toLowerCase()
  return isOurs && /^:\/\/callback(\?[^#]*)?$/.test(url.slice(urlScheme.length))
}

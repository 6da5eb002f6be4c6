import { settings } from '@/core/settings'

/** Whether the identity server has sent the person back with this address: it is an answer, not a page. */
export function isCallbackUrl(url: unknown): url is string {
  if (typeof url !== 'string') return false
  const { urlScheme } = settings
  const isOurs = url.slice(0, urlScheme.length).toLowerCase() === urlScheme.toLowerCase()
  return isOurs && /^:\/\/callback(\?[^#]*)?$/.test(url.slice(urlScheme.length))
}

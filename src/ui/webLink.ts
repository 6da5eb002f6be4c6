import { parseUrl } from '@/core/parseUrl'

const SCHEME = /^[a-z][a-z\d+.-]*:\/\//i

/**
 * An address that somebody has typed becomes a link only when it leads to a web page. People leave
 * "https://" out.
 */
export function toWebLink(typed: string | null | undefined): string | null {
  const text = typed?.trim()
  if (!text) return null
  const address = SCHEME.test(text) ? text : `https://${text}`
  const link = parseUrl(address)
  if (!link) return null
  const { protocol, hostname, username } = link
  const isWebPage = ['https:', 'http:'].includes(protocol) && hostname.includes('.') && !username
  return isWebPage ? address : null
}

import { parseUrl } from '@/core/parseUrl'

const SCHEME = /^[a-z][a-z\d+.-]*:\/\//i

/** Converts typed text to an http(s) URL, adding a missing "https://"; null for anything else. */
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

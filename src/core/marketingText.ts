const CONTROL_CHARACTERS = /[\u0000-\u001f\u007f]/g // oxlint-disable-line no-control-regex

export function sanitizeMarketingText(value: unknown, maximumLength: number): string | null {
  if (typeof value !== 'string') return null
  return value.slice(0, maximumLength).trim().replace(CONTROL_CHARACTERS, ' ') || null
}

export function sanitizeMarketingId(value: unknown): string | null {
  const id = sanitizeMarketingText(value, 100)
  return id && /^[\w-]+$/.test(id) ? id : null
}

/** Finds ids, which contain digits unlike names of pages, and the codes of invitation links. */
const PRIVATE_PART = /(?<=\/(?:join|invite)\/)[^/]+|(?<=\/)[^/]*\d[^/]*/gi

const removeIds = (path: string): string => path.replace(PRIVATE_PART, ':id')

export function sanitizeMarketingPath(value: unknown): string | null {
  const path = sanitizeMarketingText(value, 300)
  return path?.startsWith('/') ? removeIds(path.replace(/[?#].*$/, '')) : null
}

function parseUrl(text: string): URL | null {
  try {
    return new URL(text)
  } catch {
    return null
  }
}

/**
 * Removes ids and the query, but keeps campaign parameters if wanted. Null for other values than web
 * addresses.
 */
export function sanitizeMarketingUrl(
  value: unknown,
  maximumLength: number,
  keepsCampaign = true,
): string | null {
  const url = parseUrl(sanitizeMarketingText(value, maximumLength) ?? '')
  if (url?.protocol !== 'http:' && url?.protocol !== 'https:') return null
  const campaign = [...url.searchParams].filter(
    ([name]) => keepsCampaign && name.startsWith('utm_'),
  )
  const query = campaign.length > 0 ? `?${new URLSearchParams(campaign)}` : ''
  return `${url.origin}${removeIds(url.pathname)}${query}`.slice(0, maximumLength)
}

export function sanitizeScreenDimension(value: number): number | null {
  return Number.isInteger(value) && value > 0 && value <= 10_000 ? value : null
}

/** Cleans what the public site, or whoever else can write to local storage, left there. */

const CONTROL_CHARACTERS = /[\u0000-\u001f\u007f]/g // oxlint-disable-line no-control-regex

export function sanitizeMarketingText(value: unknown, maximumLength: number): string | null {
  if (typeof value !== 'string') return null
  return value.slice(0, maximumLength).trim().replace(CONTROL_CHARACTERS, ' ') || null
}

export function sanitizeMarketingId(value: unknown): string | null {
  const id = sanitizeMarketingText(value, 100)
  return id && /^[\w-]+$/.test(id) ? id : null
}

export function sanitizeMarketingPath(value: unknown): string | null {
  const path = sanitizeMarketingText(value, 300)
  return path?.startsWith('/') ? path.replace(/[?#].*$/, '') : null
}

function parseUrl(text: string): URL | null {
  try {
    return new URL(text)
  } catch {
    return null
  }
}

export function sanitizeMarketingUrl(
  value: unknown,
  maximumLength: number,
  keepsQuery: boolean,
): string | null {
  const url = parseUrl(sanitizeMarketingText(value, maximumLength) ?? '')
  if (url?.protocol !== 'http:' && url?.protocol !== 'https:') return null
  if (!keepsQuery) {
    url.search = ''
    url.hash = ''
  }
  return url.href.slice(0, maximumLength)
}

export function sanitizeScreenDimension(value: number): number | null {
  return Number.isInteger(value) && value > 0 && value <= 10_000 ? value : null
}

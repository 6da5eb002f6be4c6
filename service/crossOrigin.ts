/*
 * Lets pages served from this machine read the answers and answers preflight requests itself.
 * After `true` the response has ended, so the caller must not write to it.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'

const LOOPBACK = new Set(['localhost', '127.0.0.1', '[::1]'])

const ALLOWED_HEADERS = [
  'Authorization',
  'Content-Type',
  'Idempotency-Key',
  'X-Palvano-Authorization-Scope',
  'X-Palvano-Client-Capabilities',
  'X-Palvano-Time-Zone',
]

const EXPOSED_HEADERS = ['Retry-After', 'X-Palvano-Authorization-Scope-Changed']

/** Sets the CORS headers. Returns true for preflight requests, which are answered already. */
export function allowCrossOrigin(request: IncomingMessage, response: ServerResponse): boolean {
  const { origin, 'access-control-request-method': wantedMethod } = request.headers
  response.setHeader('Vary', 'Origin')
  if (origin && URL.canParse(origin) && LOOPBACK.has(new URL(origin).hostname)) {
    // Browsers refuse `*` together with credentials, so the origin is repeated exactly.
    response.setHeader('Access-Control-Allow-Origin', origin)
    response.setHeader('Access-Control-Allow-Credentials', 'true')
    response.setHeader('Access-Control-Expose-Headers', EXPOSED_HEADERS.join(', '))
  }
  if (request.method !== 'OPTIONS' || !wantedMethod) return false

  response.setHeader('Access-Control-Allow-Methods', 'GET, HEAD, POST, PUT, PATCH, DELETE')
  response.setHeader('Access-Control-Allow-Headers', ALLOWED_HEADERS.join(', '))
  response.setHeader('Access-Control-Max-Age', '600')
  response.writeHead(204).end()
  return true
}

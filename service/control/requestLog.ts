/*
 * Keeps the latest requests in memory, so that tests can look up what was sent. An entry is added
 * as soon as a request arrives, and its body and status are filled in later, so a search in
 * between finds them null. Passwords are masked before a body is stored.
 */
import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http'

import { matchesPath } from './faults'

const MAX_ENTRIES = 20_000
/**
 * The limit is checked before a chunk is added, so the last chunk may pass it. A JSON body cut
 * short no longer parses and is kept as text.
 */
const MAX_BODY_BYTES = 256 * 1024

export interface LoggedRequest {
  method: string
  path: string
  query: Record<string, string | string[]>
  headers: IncomingHttpHeaders
  /** JSON is parsed, other bodies are text; null without a body. */
  body: unknown
  /** The answer's status; null if there was none. */
  status: number | null
  at: string
}

function readQuery(parameters: URLSearchParams): LoggedRequest['query'] {
  // `a=1&a=2&b=3` gives a: ['1', '2'] and b: '3'.
  return Object.fromEntries(
    [...new Set(parameters.keys())].map((name) => {
      const values = parameters.getAll(name)
      return [name, values.length > 1 ? values : (values[0] ?? '')]
    }),
  )
}

/** Passwords aren't logged. */
const withoutPasswords = (text: string): string =>
  text
    .replaceAll(/("\w*password"\s*:\s*)"(?:[^"\\]|\\.)*"/gi, '$1"•••"')
    .replaceAll(/(\bpassword=)[^&]*/gi, '$1•••')

function parseBody(body: string): unknown {
  if (body === '') return null
  // Masking comes before parsing, so it covers JSON and form bodies alike. The mask stays inside
  // its quotes, which keeps the JSON valid.
  const text = withoutPasswords(body)
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** Copies the body while the handler reads it. */
function collectBody(request: IncomingMessage, done: (text: string) => void): void {
  const chunks: Buffer[] = []
  let size = 0
  // A 'data' listener would start the stream before the handler is ready to read. Wrapping `push`
  // sees the same chunks without consuming them; a null chunk marks the end.
  const push = request.push.bind(request)
  request.push = (chunk: unknown, encoding) => {
    if (chunk === null) done(Buffer.concat(chunks).toString())
    else if (chunk instanceof Buffer && size < MAX_BODY_BYTES) {
      size += chunk.length
      chunks.push(chunk)
    }
    return push(chunk, encoding)
  }
}

export class RequestLog {
  #entries: LoggedRequest[] = []

  add(request: IncomingMessage, response: ServerResponse, url: URL): void {
    const entry: LoggedRequest = {
      method: request.method ?? 'GET',
      path: url.pathname,
      query: readQuery(url.searchParams),
      headers: request.headers,
      body: null,
      status: null,
      at: new Date().toISOString(),
    }
    this.#entries.push(entry)
    if (this.#entries.length > MAX_ENTRIES) this.#entries.shift()
    collectBody(request, (text) => {
      entry.body = parseBody(text)
    })
    // A destroyed connection doesn't emit 'finish', so its status stays null.
    response.on('finish', () => {
      entry.status = response.statusCode
    })
  }

  find(pattern: string): LoggedRequest[] {
    return this.#entries.filter(({ path }) => matchesPath(pattern, path))
  }

  clear(): void {
    this.#entries = []
  }
}

import { TimeoutError } from 'ky'

import { doubtServer, markServerHealthy } from '../connectivity'
import { isOutageStatus } from '../errors'

export type Fetch = (request: Request) => Promise<Response>

const BODY_READERS = ['arrayBuffer', 'blob', 'bytes', 'formData', 'json', 'text'] as const

/**
 * Sends a request and reads its whole answer before the deadline, so that a body read later never
 * waits for the network. Every outcome is reported to the connectivity monitor.
 */
export async function fetchWithin(
  deadlineAt: number,
  request: Request,
  send: Fetch,
): Promise<Response> {
  const deadline = new AbortController()
  const remaining = deadlineAt - Date.now()
  const timer = setTimeout(() => deadline.abort(), Math.max(0, remaining))
  try {
    if (remaining <= 0) deadline.abort()
    deadline.signal.throwIfAborted()
    const signal = AbortSignal.any([request.signal, deadline.signal])
    const answer = send(new Request(request, { signal })).then(bufferResponse)
    const response = await Promise.race([answer, whenAborted(signal)])
    if (isOutageStatus(response.status)) doubtServer()
    else markServerHealthy()
    return response
  } catch (error) {
    if (deadline.signal.aborted) {
      doubtServer()
      throw new TimeoutError(request)
    }
    if (error instanceof TypeError) doubtServer()
    throw error
  } finally {
    clearTimeout(timer)
  }
}

/** Browsers are not all quick to end a transfer. */
const whenAborted = (signal: AbortSignal): Promise<never> =>
  new Promise((_, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason), { once: true })
  })

async function bufferResponse(response: Response): Promise<Response> {
  const { status, statusText, headers, url } = response
  const body = await response.arrayBuffer()
  // Browsers give even a 204 a body, an empty one, but refuse to build such an answer.
  const content = body.byteLength > 0 ? body : null
  const buffered = new Response(content, { status, statusText, headers })
  Object.defineProperty(buffered, 'url', { value: url })
  return buffered
}

/** Runs the check before and after every read of the body, also of copies. */
export function fenceResponse(response: Response, check: () => void): Response {
  for (const name of BODY_READERS) {
    const read = response[name]?.bind(response) as (() => Promise<unknown>) | undefined
    if (!read) continue
    const fenced = async (): Promise<unknown> => {
      check()
      const body = await read()
      check()
      return body
    }
    Object.defineProperty(response, name, { value: fenced, configurable: true })
  }
  const clone = response.clone.bind(response)
  Object.defineProperty(response, 'clone', {
    value: () => fenceResponse(clone(), check),
    configurable: true,
  })
  return response
}

/** Waits for something else within the deadline of a request. */
export async function waitWithin<T>(
  deadlineAt: number,
  request: Request,
  work: Promise<T>,
): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const timeout = new Promise<never>((_, reject) => {
    const remaining = Math.max(0, deadlineAt - Date.now())
    timer = setTimeout(() => reject(new TimeoutError(request)), remaining)
  })
  try {
    return await Promise.race([work, timeout])
  } finally {
    clearTimeout(timer)
  }
}

import { doubtServer, markServerHealthy } from '../connectivity'
import { isOutageStatus } from '../errors'

export type Fetch = (request: Request) => Promise<Response>

const platformFetch: Fetch = (request) => fetch(request)

/** Not every wait on the way to an answer knows the signal, and browsers are slow to end a transfer. */
export function endWith<Result>(signal: AbortSignal, work: Promise<Result>): Promise<Result> {
  let end = (): void => undefined
  const ending = new Promise<never>((_, reject) => {
    end = () => reject(signal.reason)
    if (signal.aborted) end()
    else signal.addEventListener('abort', end)
  })
  return Promise.race([work, ending]).finally(() => signal.removeEventListener('abort', end))
}

/**
 * Answers only when the whole body is there, so that the deadline of the call covers it, and tells
 * the connectivity monitor what came of the request.
 */
export async function sendReported(
  request: Request,
  send: Fetch = platformFetch,
): Promise<Response> {
  try {
    const answer = await send(request)
    const { status, statusText, headers, url } = answer
    const body = await answer.arrayBuffer()
    if (isOutageStatus(status)) doubtServer()
    else markServerHealthy()
    // Browsers give even a 204 a body, an empty one, but refuse to build such an answer.
    const content = body.byteLength > 0 ? body : null
    const response = new Response(content, { status, statusText, headers })
    return Object.defineProperty(response, 'url', { value: url })
  } catch (error) {
    if (error instanceof TypeError) doubtServer()
    throw error
  }
}

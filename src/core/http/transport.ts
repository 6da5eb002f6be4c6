import { doubtServer, isOffline, markServerHealthy } from '../connectivity'
import { isOutageStatus, NotSentError } from '../errors'

export type Fetch = (request: Request) => Promise<Response>

const platformFetch: Fetch = (request) => fetch(request)

/** Rejects as soon as the signal aborts, even if the work ignores the signal or ends late. */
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
 * Reads the whole body before it resolves, so that the call's deadline includes the body. Reports the
 * outcome to the connectivity monitor.
 */
export async function sendReported(
  request: Request,
  send: Fetch = platformFetch,
): Promise<Response> {
  const isUnsent = isOffline()
  try {
    const answer = await send(request)
    const { status, statusText, headers, url } = answer
    const body = await answer.arrayBuffer()
    if (isOutageStatus(status)) doubtServer()
    else markServerHealthy()
    // `new Response` throws for a 204 with a body, even an empty one.
    const content = body.byteLength > 0 ? body : null
    const response = new Response(content, { status, statusText, headers })
    return Object.defineProperty(response, 'url', { value: url })
  } catch (error) {
    if (!(error instanceof TypeError)) throw error
    doubtServer()
    throw isUnsent ? new NotSentError() : error
  }
}

/*
 * Wraps the request handlers of two servers, so that tests can log requests, simulate outages and
 * inject faults. A request passes through these in a fixed order: control paths go straight to the
 * handler, others are logged, then meet an outage, then a fault, and reach the real handler if
 * nothing stops them. The outages, faults and log live in one shared object, which a reset clears.
 */
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http'
import { setTimeout } from 'node:timers/promises'

import { Faults, type Fault } from './faults'
import { RequestLog } from './requestLog'

/**
 * `true` cuts connections, 'hang' leaves requests without an answer, and `false` means normal
 * work.
 */
export type Outage = boolean | 'hang'

const SERVICE_PATH = /^\/(api|_storage)\//

/** Intercepts the requests to both servers, and causes the failures that journeys ask for. */
export class Control {
  readonly faults = new Faults()
  readonly log = new RequestLog()
  /** The folder of the build that a test has published; undefined for the usual build. */
  release: string | undefined
  /** Whether answers are as meagre as the API's contract allows. */
  isSparse = false
  readonly #outage: Record<'api' | 'identity', Outage> = { api: false, identity: false }
  readonly #running = new Map<ServerResponse, 'api' | 'identity'>()

  setOutage(server: 'api' | 'identity', outage: Outage): void {
    this.#outage[server] = outage
    // Only a full outage touches requests that are already running, including those held by an
    // earlier 'hang'. Ending a 'hang' doesn't answer the requests it held.
    if (outage !== true) return
    for (const [response, part] of this.#running) if (part === server) response.destroy()
  }

  reset(): void {
    this.faults.clear()
    this.log.clear()
    this.release = undefined
    this.setOutage('api', false)
    this.setOutage('identity', false)
  }

  guard(server: 'application' | 'identity', handle: RequestListener): RequestListener {
    return (request, response) => {
      const address = `http://localhost${request.url}`
      const url = new URL(URL.canParse(address) ? address : 'http://localhost')
      // Control requests skip everything below, or an outage could block the very request that
      // ends it.
      if (url.pathname.startsWith('/_control/')) return handle(request, response)

      this.log.add(request, response, url)
      const part = partOf(server, url.pathname)
      if (part) {
        if (this.#outage[part] === true) return void response.destroy()
        this.#running.set(response, part)
        response.once('close', () => this.#running.delete(response))
        if (this.#outage[part] === 'hang') return undefined
      }

      // Faults apply to static files too, which have no outage. Taking a fault uses up one of its
      // times.
      const fault = this.faults.take(request.method ?? 'GET', url.pathname)
      if (!fault) return handle(request, response)
      return void answerFault(fault, request, response, () => handle(request, response))
    }
  }
}

/** The server whose outage affects the request. Static files have no outages. */
function partOf(server: 'application' | 'identity', path: string) {
  if (server === 'identity' || path.startsWith('/_auth/')) return 'identity'
  return SERVICE_PATH.test(path) ? 'api' : undefined
}

async function answerFault(
  { delayMs, drop, status, body, headers }: Fault,
  request: IncomingMessage,
  response: ServerResponse,
  handle: () => void,
): Promise<void> {
  await setTimeout(delayMs)
  // The connection may have closed during the delay.
  if (response.destroyed) return
  if (drop === 'after') loseAnswer(response)
  // A fault with neither `status` nor `drop` only delays the real answer. With 'after', the
  // handler runs and `status` is ignored.
  if (drop !== 'before' && (drop === 'after' || status === undefined)) return handle()

  // Nobody else reads the body here, so it is drained first; this also lets the log receive it to
  // its end.
  request.resume()
  if (!request.complete) await new Promise((resolve) => request.once('close', resolve))
  if (drop === 'before' || status === undefined) return void response.destroy()
  const isText = typeof body === 'string'
  response.statusCode = status
  response.setHeader('Content-Type', isText ? 'text/plain; charset=utf-8' : 'application/json')
  // These come after the default content type, so a fault can replace it.
  for (const [name, value] of Object.entries(headers ?? {})) response.setHeader(name, value)
  response.end(isText || body === undefined ? body : JSON.stringify(body))
}

/** Handles the request, but closes the connection instead of answering. */
function loseAnswer(response: ServerResponse): void {
  // Each way of sending is replaced, so the handler runs to its end as usual while no byte leaves.
  // `write` returns true so that a stream doesn't wait for a drain event.
  response.writeHead = () => response
  response.flushHeaders = () => undefined
  response.write = () => true
  response.end = () => response.destroy()
}

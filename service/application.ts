/*
 * Builds one request listener that sends service paths to a Hono application and the others to
 * `files`. The Hono part wraps the API, storage, releases and push streams in shared header and
 * compression steps, tells the browser its settings, and relays token requests to the identity
 * server.
 */
import type { RequestListener } from 'node:http'

import { getRequestListener } from '@hono/node-server'
import { Hono, type MiddlewareHandler } from 'hono'
import { compress } from 'hono/compress'
import { proxy } from 'hono/proxy'

import type { createApi } from './api'
import { CLIENT_ID, REALM, REALM_PATH } from './identity'
import { pushStreams, STREAMS_PATH } from './push/streams'
import { releases } from './releases'

export interface ApplicationOptions {
  identityPort: number
  api: ReturnType<typeof createApi>
  storage: Hono
  control?: Hono
  /** Changes the API's answers. */
  shape?: MiddlewareHandler
  /** Serves the application's files: the build or, in development, the sources. */
  files: RequestListener
}

/**
 * A prefix mounted below also has to be listed here, or its requests go to `files`. The slash
 * after the word counts: `/api/v1.0` matches, `/api` alone doesn't.
 */
const SERVICE_PATH = /^\/(api|releases|_auth|_storage|_push|_control)\/|^\/config\.json$/

/** Sets `Content-Length`, by which the compression skips small answers. */
const tellLength: MiddlewareHandler = async (context, next) => {
  await next()
  const { res } = context
  if (!res.headers.get('Content-Type')?.includes('json')) return
  // Collects the whole body, even a streamed one. For the API this happens after its transaction
  // has ended.
  const content = await res.arrayBuffer()
  context.res = new Response(content, res)
  context.header('Content-Length', String(content.byteLength))
}

/** Adds `Origin` again to `Vary`, which the answer's own header has replaced. */
const varyByOrigin: MiddlewareHandler = async (context, next) => {
  await next()
  context.header('Vary', 'Origin')
}

/** Serves the application's origin: files, API, storage and control. */
export function createApplication(options: ApplicationOptions): RequestListener {
  const { identityPort, api, storage, control, shape, files } = options
  const service = new Hono()
  // Answers pass these in reverse: `tellLength` sets the length first, and `compress` looks at it
  // last.
  service.use(compress(), varyByOrigin, tellLength)

  service.get('/config.json', (context) => {
    // Takes over the host name that the browser used, so that the settings also hold on another
    // device.
    const { hostname } = new URL(context.req.url)
    context.header('Cache-Control', 'no-cache')
    return context.json({
      apiUrl: '/api/v1.0',
      iosSameOriginTokenRelayEnabled: true,
      keycloakUrl: `http://${hostname}:${identityPort}`,
      keycloakRealm: REALM,
      keycloakClientId: CLIENT_ID,
      pushStreamUrl: STREAMS_PATH,
    })
  })

  service.post('/_auth/token', (context) => {
    const target = `http://127.0.0.1:${identityPort}${REALM_PATH}/protocol/openid-connect/token`
    // An identity server that can't be reached gives 502; its own error answers are passed on as
    // they are.
    return proxy(target, { raw: context.req.raw }).catch(() => context.body(null, 502))
  })

  // Must precede the API's routes, which answer without calling later handlers.
  if (shape) service.use('/api/*', shape)
  service.route('/api', api)
  service.route('/releases', releases)
  service.route('/_storage', storage)
  service.route(STREAMS_PATH, pushStreams)
  if (control) service.route('/_control', control)

  const listener = getRequestListener(service.fetch, { overrideGlobalObjects: false })
  return (request, response) => {
    response.setHeader('X-Content-Type-Options', 'nosniff')
    // The query is cut off first, so that `/config.json?v=1` still matches the pattern's end.
    const [path = '/'] = (request.url ?? '/').split('?')
    if (SERVICE_PATH.test(path)) void listener(request, response)
    else files(request, response)
  }
}

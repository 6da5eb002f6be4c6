/*
 * Runs the OpenID Connect server under one realm path and resolves its access tokens to accounts.
 * A request passes handle, which strips the realm path, then the fixed pages, the sign-in pages
 * and the sign-out for native shells, and reaches the library's own routes if none of these
 * answered. Keys live in a file and records in the database, while token lives set by setTokenLife
 * exist only in memory.
 */
import { mkdirSync } from 'node:fs'
import type { RequestListener } from 'node:http'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'

import type { Database } from 'libsql'

import { accounts, type Account } from '../accounts/accounts'
import type { Store } from '../store'
import { Keys } from './keys'
import { cookieCheckPage, sessionCheckPage } from './pages'
import { createProvider } from './provider'
import { IdentityRecords } from './records'
import { signInPages } from './signIn'

export { CLIENT_ID } from './provider'

export const REALM = 'palvano'
export const REALM_PATH = `/realms/${REALM}`

const PROTOCOL = '/protocol/openid-connect'
/**
 * Seconds, so five minutes unless setTokenLife has set another value for the account.
 */
const TOKEN_LIFE = 300

export interface IdentityOptions {
  port: number
  applicationPort: number
  dataFolder: string
  database: Database
  store: Store
}

export interface Identity {
  handle: RequestListener
  /** The access token's account; undefined when its session has ended. */
  findAccount: (accessToken: string) => Account | undefined
  setTokenLife: (accountId: string, seconds: number) => void
  reset: () => void
}

export function createIdentity(options: IdentityOptions): Identity {
  const { port, applicationPort, dataFolder, database, store } = options
  const folder = join(dataFolder, 'identity')
  mkdirSync(folder, { recursive: true })
  const keys = new Keys(join(folder, 'keys.json'))
  const records = new IdentityRecords(database)
  const tokenLives = new Map<string, number>()

  const provider = createProvider({
    port,
    applicationPort,
    realmPath: REALM_PATH,
    keys,
    records,
    // Looked up for each new token, so a changed life applies from the next token on; tokens
    // already issued keep their expiry.
    tokenLife: (accountId) => tokenLives.get(accountId) ?? TOKEN_LIFE,
  })
  provider.on('server_error', (_context, error) => console.error('Identity server', error))

  const pages = new Map([
    ['/', JSON.stringify({ realm: REALM })],
    [`${PROTOCOL}/login-status-iframe.html`, sessionCheckPage],
    [`${PROTOCOL}/3p-cookies/step1.html`, cookieCheckPage],
  ])
  provider.use(async (context, next) => {
    const page = pages.get(context.path)
    // Calling next only for other paths keeps these pages away from the library's router.
    if (page === undefined) return next()
    context.type = context.path === '/' ? 'json' : 'html'
    context.body = page
    return undefined
  })
  provider.use(signInPages(provider, store, `http://localhost:${applicationPort}/`))

  /** Native shells sign out with their refresh token instead of a browser's cookie. */
  provider.use(async (context, next) => {
    if (context.path !== `${PROTOCOL}/logout` || context.method !== 'POST') return next()
    const form = new URLSearchParams(await text(context.req))
    // The sid claim of a refresh token is its grant id, so ending it removes the grant and the
    // records that belong to it. An unreadable or expired token ends nothing and still gets a 204.
    const session = keys.read(form.get('refresh_token') ?? '')?.sid
    if (typeof session === 'string') records.endGrant(session)
    context.status = 204
    return undefined
  })

  const listener = provider.callback()
  return {
    handle(request, response) {
      const [path = '', query = ''] = (request.url ?? '').split('?')
      if (path !== REALM_PATH && !path.startsWith(`${REALM_PATH}/`)) {
        response.writeHead(404).end()
        return
      }
      // The library has no registration route, so this path becomes its authorization route with
      // an extra parameter: /registrations?state=a turns into /auth?screen=registration&state=a,
      // below the same protocol path.
      const isRegistration = path === `${REALM_PATH}${PROTOCOL}/registrations`
      const url = isRegistration
        ? `${PROTOCOL}/auth?screen=registration&${query}`
        : `${path.slice(REALM_PATH.length) || '/'}${query && `?${query}`}`
      // The library computes its mount path from `url` and `originalUrl`.
      Object.assign(request, { url, originalUrl: REALM_PATH + url })
      void listener(request, response)
    },
    findAccount(accessToken) {
      const claims = keys.read(accessToken)
      // Refresh tokens are signed with the same key and carry a sid too, so they have to be told
      // apart by typ.
      if (typeof claims?.sid !== 'string' || claims.typ === 'Refresh') return undefined
      // A valid signature is not enough: once the grant is gone, the token stops working before
      // its expiry.
      return records.find('Grant', claims.sid) && accounts.get(String(claims.sub))
    },
    setTokenLife: (accountId, seconds) => void tokenLives.set(accountId, seconds),
    reset() {
      records.clear()
      tokenLives.clear()
    },
  }
}

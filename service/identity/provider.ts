/*
 * Configures the OpenID Connect library for a single public client. A sign-in goes from the
 * authorization route to the sign-in page, back through the library to a grant, and then to
 * tokens. The grant ties them together: its id becomes the sid claim of access and refresh tokens,
 * which lets other code end or check a whole sign-in. Access tokens are JWTs of the library's own
 * making, while refresh tokens are wrapped in JWTs here.
 */
import type { Configuration, Provider } from 'oidc-provider'

import { accounts } from '../accounts/accounts'
import type { Keys } from './keys'
import { interactionPolicy, Provider as OidcProvider } from './library'
import { errorPage, signedOutPage, signOutPage } from './pages'
import type { IdentityRecords } from './records'

export const CLIENT_ID = 'palvano-auth-client'

/**
 * Names the API as the audience of access tokens; it is an identifier and is never fetched.
 */
const API = 'urn:palvano:api'
const SCOPES = 'openid profile email offline_access'
/**
 * Lifetimes are in seconds, so DAY comes to 86400.
 */
const MINUTE = 60
const DAY = 24 * 60 * MINUTE

export interface ProviderOptions {
  port: number
  applicationPort: number
  realmPath: string
  keys: Keys
  records: IdentityRecords
  /** How long new access tokens of an account live, in seconds. */
  tokenLife: (accountId: string) => number
}

function signInPolicy() {
  const policy = interactionPolicy.base()
  policy.remove('consent') // no consent page for the company's own application
  // A browser with a running session would skip the login prompt, so this check asks for it when
  // registration is wanted.
  policy.get('login')?.checks.add(
    new interactionPolicy.Check('registration', 'a new account is wanted', (context) => {
      const { params, result } = context.oidc
      // Once the interaction has produced a login, the check must stop asking, or the person would
      // be sent back to the form forever.
      return params?.screen === 'registration' && !result?.login
    }),
  )
  return policy
}

function configuration(options: ProviderOptions): Configuration {
  const { port, applicationPort, realmPath, keys, records, tokenLife } = options
  const protocol = '/protocol/openid-connect'
  return {
    adapter: (model: string) => records.adapter(model),
    jwks: { keys: [keys.signingKey] },
    clients: [
      {
        client_id: CLIENT_ID,
        redirect_uris: [`http://localhost:${applicationPort}/`],
        grant_types: ['authorization_code', 'refresh_token'],
        token_endpoint_auth_method: 'none',
      },
    ],
    scopes: SCOPES.split(' '),
    claims: { email: ['email'], profile: ['given_name', 'family_name'] },
    extraParams: ['screen'],
    routes: {
      authorization: `${protocol}/auth`,
      token: `${protocol}/token`,
      userinfo: `${protocol}/userinfo`,
      jwks: `${protocol}/certs`,
      end_session: `${protocol}/logout`,
    },
    cookies: {
      keys: [keys.cookieKey],
      // Cookies are shared by all ports of a host, so the names contain the port.
      names: {
        session: `session_${port}`,
        interaction: `interaction_${port}`,
        resume: `resume_${port}`,
      },
    },
    ttl: {
      // The only lifetime worked out per token, as it can differ between accounts.
      AccessToken: (_context, token) => tokenLife(String(token.accountId)),
      AuthorizationCode: MINUTE,
      IdToken: 60 * MINUTE,
      Interaction: 60 * MINUTE,
      RefreshToken: 30 * DAY,
      Session: 30 * DAY,
      Grant: 30 * DAY,
    },
    interactions: {
      policy: signInPolicy(),
      // Matches the path on which signInPages listens, with the realm path in front because the
      // browser needs the full one.
      url: (_context, { uid }) => `${realmPath}/sign-in/${uid}`,
    },
    features: {
      devInteractions: { enabled: false },
      resourceIndicators: {
        enabled: true,
        // A request that names no resource is treated as one for the API, which is what makes its
        // access token a JWT.
        defaultResource: () => API,
        // Without this, a token request with the openid scope and no resource would get an opaque
        // access token, which Keys cannot read.
        useGrantedResource: () => true,
        getResourceServerInfo: () => ({ scope: '', audience: API, accessTokenFormat: 'jwt' }),
      },
      rpInitiatedLogout: {
        enabled: true,
        logoutSource: (context, form) => {
          context.body = signOutPage(form)
        },
        postLogoutSuccessSource: (context) => {
          context.body = signedOutPage(`http://localhost:${applicationPort}/`)
        },
      },
    },
    // Refresh tokens are issued whether or not offline_access was asked for. With rotation, each
    // use replaces the token, so clients must store the new one.
    issueRefreshToken: () => true,
    rotateRefreshToken: true,
    // With the consent prompt removed, nothing else creates grants. An existing grant is reused
    // only for the same account; if another person has signed in within the session, a new one is
    // made.
    async loadExistingGrant({ oidc }) {
      const { session, client, account, provider } = oidc
      if (!session || !client || !account) return undefined
      const { accountId } = account
      const grantId = session.grantIdFor(client.clientId)
      const known = grantId && (await provider.Grant.find(grantId))
      if (known && known.accountId === accountId) return known

      const grant = new provider.Grant({ accountId, clientId: client.clientId })
      grant.addOIDCScope(SCOPES)
      // The API defines no scopes, so the empty string here agrees with the one in
      // getResourceServerInfo.
      grant.addResourceScope(API, '')
      await grant.save()
      return grant
    },
    findAccount(_context, accountId) {
      const account = accounts.get(accountId)
      // An unknown account id gives undefined, which tells the library that there is no such
      // account.
      return account && { accountId, claims: () => ({ sub: accountId, ...names(accountId) }) }
    },
    extraTokenClaims: (_context, token) => {
      // Tokens issued to a client alone have no account, so they get no extra claims.
      if (!('accountId' in token)) return undefined
      return {
        ...names(token.accountId),
        sid: token.grantId,
        realm_access: { roles: [] },
        resource_access: {},
      }
    },
    renderError(context, out) {
      context.type = 'html'
      context.body = errorPage(`http://localhost:${applicationPort}/`, out.error)
    },
  }
}

function names(accountId: string) {
  const account = accounts.get(accountId)
  return {
    email: account?.email,
    given_name: account?.firstName,
    family_name: account?.lastName,
  }
}

export function createProvider(options: ProviderOptions): Provider {
  const issuer = `http://localhost:${options.port}${options.realmPath}`
  const provider = new OidcProvider(issuer, configuration(options))

  /** Allows any page of the application, and the native shells' callback address. */
  const isOurs = (address: string): boolean => {
    // The URL constructor throws on malformed input, so this check has to come first.
    if (!URL.canParse(address)) return false
    const { protocol, hostname, port, host } = new URL(address)
    if (protocol === 'palvano:') return host === 'callback'
    const isLoopback = hostname === 'localhost' || hostname === '127.0.0.1'
    return protocol === 'http:' && isLoopback && Number(port) === options.applicationPort
  }
  // Replaces the library's exact comparison with redirect_uris, which lists only the root page.
  // Being on the prototype, it holds for every client of this provider.
  provider.Client.prototype.redirectUriAllowed = isOurs
  provider.Client.prototype.postLogoutRedirectUriAllowed = isOurs

  readableRefreshTokens(provider, options.keys)
  return provider
}

/**
 * Wraps the library's opaque refresh tokens in JWTs, since the application reads their subject and expiry.
 */
function readableRefreshTokens({ RefreshToken }: Provider, keys: Keys): void {
  // Taken before the replacement below, which would otherwise call itself.
  const { find } = RefreshToken
  Object.assign(RefreshToken, {
    async find(this: typeof RefreshToken, token: string, options?: { ignoreExpiration?: boolean }) {
      // The database knows a token by its jti, not by the JWT. A JWT that is expired or signed
      // with another key counts as not found.
      const id = keys.read(token)?.jti
      return typeof id === 'string' ? find.call(this, id, options) : undefined
    },
  })
  const { save } = RefreshToken.prototype
  // A plain function, because this must be the token being saved.
  RefreshToken.prototype.save = async function saveWrapped() {
    // The original save stores the record and returns its id; the caller receives the JWT in its
    // place.
    const jti = await save.call(this)
    const now = Math.floor(Date.now() / 1000)
    return keys.sign({
      jti,
      typ: 'Refresh',
      sub: this.accountId,
      sid: this.grantId,
      iat: now,
      exp: now + this.remainingTTL,
    })
  }
}

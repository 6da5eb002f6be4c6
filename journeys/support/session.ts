/*
 * Obtains tokens through the OpenID Connect code flow with PKCE, using plain HTTP requests, and
 * then calls the API with them. The constructor is private, so a session comes from `start`, which
 * reads the configuration, signs in and looks up the authorization scope, or from `secondVersion`
 * of an existing one. The request methods all pass through `send`, which adds the version, the
 * bearer token and the scope.
 */
import { createHash, randomBytes } from 'node:crypto'

import type { APIRequestContext, APIResponse } from '@playwright/test'

export const PASSWORD = 'palvano-demo'

export interface Tokens {
  access_token: string
  refresh_token: string
  expires_in: number
}

interface Configuration {
  keycloakUrl: string
  keycloakRealm: string
  keycloakClientId: string
}

/** Signs in without a browser, and sends requests as that person. */
export class Session {
  private constructor(
    private readonly request: APIRequestContext,
    private readonly origin: string,
    private readonly realm: string,
    private readonly clientId: string,
    public tokens: Tokens,
    private readonly version = '1.0',
    private scope?: string,
  ) {}

  /** The same session for version 2 of the API. */
  get secondVersion(): Session {
    // Each access creates a new session around the same `tokens` object. Assigning other tokens to
    // one session later doesn't reach the other.
    const { request, origin, realm, clientId, tokens, scope } = this
    return new Session(request, origin, realm, clientId, tokens, '2.0', scope)
  }

  static async start(request: APIRequestContext, email: string, origin = ''): Promise<Session> {
    const answer = await request.get(`${origin}/config.json`)
    const { keycloakUrl, keycloakRealm, keycloakClientId }: Configuration = await answer.json()
    // Taken from the answer's address, so that an empty `origin`, which relies on the request
    // context's base URL, still leads to absolute addresses below.
    const application = new URL(answer.url()).origin
    const realm = `${keycloakUrl}/realms/${keycloakRealm}/protocol/openid-connect`
    // 32 random bytes become 43 characters, the shortest verifier that PKCE allows. The first
    // request carries only its hash; the token request proves possession by sending the verifier
    // itself.
    const verifier = randomBytes(32).toString('base64url')
    const redirectUri = `${application}/clients`
    const page = await request.get(`${realm}/auth`, {
      params: {
        client_id: keycloakClientId,
        redirect_uri: redirectUri,
        response_type: 'code',
        response_mode: 'fragment',
        scope: 'openid profile email',
        prompt: 'login',
        code_challenge: createHash('sha256').update(verifier).digest('base64url'),
        code_challenge_method: 'S256',
      },
    })
    const form = { email, password: PASSWORD }
    const signedIn = await request.post(page.url(), { form, maxRedirects: 0 })
    const back = await request.get(signedIn.headers().location ?? '', { maxRedirects: 0 })
    // Redirects are followed by hand because the code is in the last location's fragment, which
    // HTTP requests don't transmit: `/clients#code=abc` yields `abc`.
    const fragment = new URL(back.headers().location ?? '').hash.slice(1)
    const tokens = await request.post(`${realm}/token`, {
      form: {
        grant_type: 'authorization_code',
        client_id: keycloakClientId,
        code: new URLSearchParams(fragment).get('code') ?? '',
        redirect_uri: redirectUri,
        code_verifier: verifier,
      },
    })
    const session = new Session(request, application, realm, keycloakClientId, await tokens.json())
    session.scope = await session.findScope()
    return session
  }

  /**
   * Resolves to the raw response and leaves `tokens` unchanged, so a caller can also try an older
   * refresh token and check the status.
   */
  refresh(refreshToken = this.tokens.refresh_token) {
    return this.request.post(`${this.realm}/token`, {
      form: {
        grant_type: 'refresh_token',
        client_id: this.clientId,
        refresh_token: refreshToken,
      },
    })
  }

  get(path: string, headers?: Record<string, string>) {
    return this.send('GET', path, { headers })
  }

  post(path: string, data?: object, headers?: Record<string, string>) {
    return this.send('POST', path, { data, headers })
  }

  put(path: string, data?: object, headers?: Record<string, string>) {
    return this.send('PUT', path, { data, headers })
  }

  patch(path: string, data?: object) {
    return this.send('PATCH', path, { data })
  }

  delete(path: string, headers?: Record<string, string>) {
    return this.send('DELETE', path, { headers })
  }

  private async send(
    method: string,
    path: string,
    { data, headers }: { data?: object; headers?: Record<string, string> },
  ): Promise<APIResponse> {
    // An account without a scope is asked about again before each request, so a role gained after
    // `start` is picked up. Once found, the scope is kept. The caller's headers are spread last
    // and can replace both defaults.
    this.scope ??= await this.findScope()
    return this.request.fetch(`${this.origin}/api/v${this.version}/${path}`, {
      method,
      data,
      headers: {
        ...this.authorization,
        ...(this.scope && { 'X-Palvano-Authorization-Scope': this.scope }),
        ...headers,
      },
    })
  }

  /** Undefined for an account that is neither a trainer nor a client yet. */
  private async findScope(): Promise<string | undefined> {
    const answer = await this.request.get(`${this.origin}/api/v1.0/auth/permissions`, {
      headers: this.authorization,
    })
    const {
      authorizationContext,
    }: { authorizationContext?: { authorizationScope: string } | null } = await answer.json()
    return authorizationContext?.authorizationScope
  }

  get authorization() {
    return { Authorization: `Bearer ${this.tokens.access_token}` }
  }
}

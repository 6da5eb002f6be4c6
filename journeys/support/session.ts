import { createHash, randomBytes } from 'node:crypto'

import type { APIRequestContext } from '@playwright/test'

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
  ) {}

  /** The same session for version 2 of the API. */
  get secondVersion(): Session {
    const { request, origin, realm, clientId, tokens } = this
    return new Session(request, origin, realm, clientId, tokens, '2.0')
  }

  static async start(request: APIRequestContext, email: string, origin = ''): Promise<Session> {
    const answer = await request.get(`${origin}/config.json`)
    const { keycloakUrl, keycloakRealm, keycloakClientId }: Configuration = await answer.json()
    const application = new URL(answer.url()).origin
    const realm = `${keycloakUrl}/realms/${keycloakRealm}/protocol/openid-connect`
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
    return new Session(request, application, realm, keycloakClientId, await tokens.json())
  }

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
    return this.request.get(`${this.origin}/api/v${this.version}/${path}`, {
      headers: { ...this.authorization, ...headers },
    })
  }

  post(path: string, data?: object, headers?: Record<string, string>) {
    const options = { data, headers: { ...this.authorization, ...headers } }
    return this.request.post(`${this.origin}/api/v${this.version}/${path}`, options)
  }

  put(path: string, data?: object, headers?: Record<string, string>) {
    const options = { data, headers: { ...this.authorization, ...headers } }
    return this.request.put(`${this.origin}/api/v${this.version}/${path}`, options)
  }

  patch(path: string, data?: object) {
    const options = { data, headers: this.authorization }
    return this.request.patch(`${this.origin}/api/v${this.version}/${path}`, options)
  }

  delete(path: string, headers?: Record<string, string>) {
    return this.request.delete(`${this.origin}/api/v${this.version}/${path}`, {
      headers: { ...this.authorization, ...headers },
    })
  }

  get authorization() {
    return { Authorization: `Bearer ${this.tokens.access_token}` }
  }
}

/*
 * Plays the identity server for tests, without any network. A silent sign-in is caught when its
 * frame is added to the page and is answered by a message with a code or an error. The code is
 * then exchanged through the stubbed `fetch`, which also answers refreshes and records sign-outs.
 * Tests steer it through the returned object, whose fields are read anew at each request.
 */
import { vi } from 'vitest'

import type { WebTokens } from '@/identity/webTokenStorage'

type Claims = Record<string, unknown>

/**
 * `btoa` accepts only characters up to 255, so the Cyrillic names are turned into UTF-8 bytes
 * first. The replacements make the result base64url, as tokens use it.
 */
const encode = (value: Claims): string =>
  btoa(String.fromCharCode(...new TextEncoder().encode(JSON.stringify(value))))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')

export const fakeToken = (claims: Claims): string => `e30.${encode(claims)}.signature`

const inSeconds = (seconds: number): number => Math.floor(Date.now() / 1000) + seconds

/**
 * Goes into each token as `jti`, so that two tokens issued within the same second still differ.
 */
let issued = 0

export function issueTokens(subject: string, lifeSeconds = 300): WebTokens {
  issued += 1
  const iat = inSeconds(0)
  return {
    token: fakeToken({
      sub: subject,
      iat,
      exp: iat + lifeSeconds,
      jti: issued,
      email: `${subject}@palvano.test`,
      given_name: 'Анна',
      family_name: 'Соколова',
    }),
    refreshToken: fakeToken({ sub: subject, exp: iat + 86_400, jti: issued }),
  }
}

/**
 * Kept outside the function so that a new start disconnects the former observer; otherwise both
 * would answer the same frame.
 */
let frames: MutationObserver | undefined

/** Answers silent sign-ins, which the application makes in a hidden frame. */
function watchFrames(answer: (query: URLSearchParams) => [name: string, value: string]): void {
  frames?.disconnect()
  frames = new MutationObserver((changes) => {
    for (const frame of changes.flatMap(({ addedNodes }) => [...addedNodes])) {
      if (!(frame instanceof HTMLIFrameElement)) continue
      const query = new URL(frame.src).searchParams
      // The state goes back as it came, so that the application can match the answer to its own
      // request.
      const fragment = new URLSearchParams([['state', query.get('state') ?? ''], answer(query)])
      const data = `${query.get('redirect_uri')}#${fragment}`
      const message = { data, origin: location.origin, source: frame.contentWindow }
      window.dispatchEvent(new MessageEvent('message', message))
    }
  })
  frames.observe(document.body, { childList: true })
}

/** Replaces `fetch` for token requests, and counts them. */
export function startFakeIdentityServer() {
  let nonce: string | null = null
  const server = {
    /** The person for whom a silent sign-in succeeds. */
    knows: null as string | null,
    /** Answers refreshes. A rejected promise plays a lost connection. */
    onRefresh: (refreshToken: string): Response | Promise<Response> => {
      const { sub } = JSON.parse(atob(refreshToken.split('.')[1] ?? '')) as { sub: string }
      const { token, refreshToken: next } = issueTokens(sub)
      return Response.json({ access_token: token, refresh_token: next })
    },
    isDown: false,
    refreshed: [] as string[],
    /** The refresh tokens with which native shells have signed out. */
    signedOut: [] as string[],
  }
  watchFrames((query) => {
    // Remembered for the `id_token`, which has to repeat the nonce of the sign-in it belongs to.
    nonce = query.get('nonce')
    return server.knows ? ['code', 'code'] : ['error', 'login_required']
  })
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    const url = String(input instanceof Request ? input.url : input)
    // Comes before the check of `isDown`, so the configuration gets its 404 even while the server
    // is down.
    if (url.endsWith('/config.json')) return new Response(null, { status: 404 })
    if (server.isDown) throw new TypeError('Failed to fetch')
    const refreshToken = new URLSearchParams(String(init?.body)).get('refresh_token')
    if (url.endsWith('/logout') && refreshToken) server.signedOut.push(refreshToken)
    if (!url.endsWith('/token')) return new Response('')
    // Without a refresh token, this is the exchange of a code after a sign-in.
    if (refreshToken === null) {
      const { token, refreshToken: next } = issueTokens(server.knows ?? '')
      return Response.json({
        access_token: token,
        refresh_token: next,
        id_token: fakeToken({ nonce }),
      })
    }
    // Recorded before the answer is made, so refreshes that fail are counted too.
    server.refreshed.push(refreshToken)
    return server.onRefresh(refreshToken)
  })
  return server
}

/*
 * Holds the RSA key pair and the cookie key, and signs and reads JWTs with them. The provider gets
 * the same signing key for its access tokens, so read can verify those as well as the refresh
 * tokens made by sign.
 */
import {
  createPrivateKey,
  createPublicKey,
  generateKeyPairSync,
  randomBytes,
  sign,
  verify,
  type JsonWebKey,
} from 'node:crypto'

import { keepSecret } from '../secrets'

interface StoredKeys {
  signing: JsonWebKey
  cookies: string
}

export type Claims = Record<string, unknown>

function createKeys(): StoredKeys {
  const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
  return {
    signing: { ...privateKey.export({ format: 'jwk' }), alg: 'RS256', use: 'sig' },
    cookies: randomBytes(32).toString('base64url'),
  }
}

function encode(part: object): string {
  return Buffer.from(JSON.stringify(part)).toString('base64url')
}

/** Stored keys, so that tokens and cookies stay valid after a restart. */
export class Keys {
  readonly #keys: StoredKeys
  readonly #privateKey
  readonly #publicKey

  constructor(file: string) {
    // The callback supplies new keys as JSON for keepSecret to store; the file's text is parsed
    // the same way in either case.
    this.#keys = JSON.parse(keepSecret(file, () => JSON.stringify(createKeys()))) as StoredKeys
    this.#privateKey = createPrivateKey({ key: this.#keys.signing, format: 'jwk' })
    this.#publicKey = createPublicKey(this.#privateKey)
  }

  /**
   * Includes the private part, which the provider needs for signing.
   */
  get signingKey(): JsonWebKey {
    return this.#keys.signing
  }

  get cookieKey(): string {
    return this.#keys.cookies
  }

  sign(claims: Claims): string {
    const content = `${encode({ alg: 'RS256', typ: 'JWT' })}.${encode(claims)}`
    const signature = sign('RSA-SHA256', Buffer.from(content), this.#privateKey)
    return `${content}.${signature.toString('base64url')}`
  }

  /** Undefined for expired tokens and those with a foreign signature. */
  read(token: string): Claims | undefined {
    const [header = '', payload = '', signature = ''] = token.split('.')
    const content = Buffer.from(`${header}.${payload}`)
    // The algorithm is fixed here and the token's header is not consulted. Claims are parsed only
    // after the signature matches.
    if (!verify('RSA-SHA256', content, this.#publicKey, Buffer.from(signature, 'base64url'))) {
      return undefined
    }
    const claims = JSON.parse(Buffer.from(payload, 'base64url').toString()) as Claims
    // The exp claim counts seconds and Date.now() milliseconds. A token without exp gives NaN,
    // which fails the comparison, so it is treated as expired.
    return Number(claims.exp) > Date.now() / 1000 ? claims : undefined
  }
}

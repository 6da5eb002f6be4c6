const encode = (bytes: Uint8Array): string => btoa(String.fromCharCode(...bytes))

/** 32 random bytes as base64url: 43 characters. */
export function generateDeletionSecret(): string {
  return encode(crypto.getRandomValues(new Uint8Array(32)))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')
}

/** The service stores only this hash, by which it recognises the secret. */
export async function computeRecoveryHash(recoverySecret: string): Promise<string> {
  const text = atob(`${recoverySecret.replaceAll('-', '+').replaceAll('_', '/')}=`)
  const bytes = Uint8Array.from(text, (letter) => letter.charCodeAt(0))
  return encode(new Uint8Array(await crypto.subtle.digest('SHA-256', bytes)))
}

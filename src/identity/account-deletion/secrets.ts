const encode = (bytes: Uint8Array): string => btoa(String.fromCharCode(...bytes))

/** 43 characters that are safe in addresses and headers. */
export function generateDeletionSecret(): string {
  return encode(crypto.getRandomValues(new Uint8Array(32)))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')
}

/** What the service keeps of the secret: enough to know it again. */
export async function computeRecoveryHash(recoverySecret: string): Promise<string> {
  const text = atob(`${recoverySecret.replaceAll('-', '+').replaceAll('_', '/')}=`)
  const bytes = Uint8Array.from(text, (letter) => letter.charCodeAt(0))
  return encode(new Uint8Array(await crypto.subtle.digest('SHA-256', bytes)))
}

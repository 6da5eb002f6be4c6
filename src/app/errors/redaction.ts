const REDACTED = '[redacted]'

/**
 * Secrets and personal data to remove from messages, stacks and URLs. Texts can be long: expressions with
 * quadratic backtracking would freeze the page.
 */
const SECRETS: readonly [RegExp, string][] = [
  [/(\/(?:invite|join)\/|\bpublic\/(?:invitations|onboarding)\/)[^/?#\s"'<>]+/gi, `$1${REDACTED}`],
  [/(%2F(?:invite|join)%2F)[\w.~-]+/gi, `$1${REDACTED}`],
  [/\beyJ[\w-]+(?:\.[\w-]*)*/g, REDACTED], // JSON web tokens
  [/(\bBearer\s+)[\w.~+/=-]+/gi, `$1${REDACTED}`],
  [
    /([?&#](?:code|state|session_state|nonce|t|token|access_token|refresh_token|id_token)=)[^&#\s"'<>]+/gi,
    `$1${REDACTED}`,
  ],
  [/[\w.+-]{1,64}(?:@|%40)[\w-]+(?:\.[\w-]+)+/g, REDACTED], // e-mail addresses
]

export function redactReportText(text: string): string {
  let redacted = text
  for (const [secret, replacement] of SECRETS) redacted = redacted.replace(secret, replacement)
  return redacted
}

export function stringifyRedacted(value: unknown): string {
  return JSON.stringify(value, (_, entry: unknown) =>
    typeof entry === 'string' ? redactReportText(entry) : entry,
  )
}

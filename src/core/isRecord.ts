export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Parses stored JSON; null if it is missing or damaged. */
export function parseKept(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null')
  } catch {
    return null
  }
}

/** Parses a stored JSON object; null if it is missing, damaged or something else. */
export function parseRecord(text: string | null): Record<string, unknown> | null {
  const value = parseKept(text)
  return isRecord(value) ? value : null
}

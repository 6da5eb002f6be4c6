export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Reads kept JSON; what is missing or damaged counts as null. */
export function parseKept(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null')
  } catch {
    return null
  }
}

/** What is no record counts as none, too. */
export function parseRecord(text: string | null): Record<string, unknown> | null {
  const value = parseKept(text)
  return isRecord(value) ? value : null
}

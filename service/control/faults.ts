import * as z from 'zod'

/** `*` in a pattern stands for any text; a pattern covers the whole path. */
export function matchesPath(pattern: string, path: string): boolean {
  const parts = pattern
    .split('*')
    .map((part) => part.replace(/[.+?^${}()|[\]\\]/g, String.raw`\$&`))
  return new RegExp(`^${parts.join('.*')}$`, 's').test(path)
}

export const faultSchema = z.strictObject({
  method: z.string().optional(),
  path: z.string(),
  status: z.int().min(200).max(599).optional(),
  body: z.unknown().optional(),
  headers: z.record(z.string(), z.string()).optional(),
  delayMs: z.number().min(0).default(0),
  drop: z.enum(['before', 'after']).optional(),
  times: z.int().min(1).optional(),
})

export type Fault = z.output<typeof faultSchema>

/** Faults in the order in which they were posted, with their remaining number of uses. */
export class Faults {
  #faults: { fault: Fault; left: number }[] = []

  add(fault: Fault): void {
    this.#faults.push({ fault, left: fault.times ?? Infinity })
  }

  clear(): void {
    this.#faults = []
  }

  take(method: string, path: string): Fault | undefined {
    const entry = this.#faults.find(
      ({ fault, left }) =>
        left > 0 &&
        matchesPath(fault.path, path) &&
        (fault.method ?? method).toUpperCase() === method,
    )
    if (entry) entry.left -= 1
    return entry?.fault
  }
}

import type { Passes } from '../createPasses'

let installed: Passes | null = null

export function installOutboxSync(create: () => Passes): void {
  installed = create()
  installed.start()
}

/** Never rejects. Resolves to the number of handled writes. */
export async function requestOutboxSync(): Promise<number> {
  try {
    return (await installed?.request()) ?? 0
  } catch {
    return 0 // the store has logged it, and the next request tries again
  }
}

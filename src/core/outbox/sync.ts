import { onReturn } from '../visit'
import type { DrainResult } from './drain'

interface OutboxSyncOptions {
  canDrain?: () => boolean
  drain: () => Promise<DrainResult>
  onReconnect: (callback: () => void) => unknown
  intervalMs: number
}

export interface OutboxSync {
  /** Starts a pass or joins the running one. Resolves to the number of handled writes. */
  requestSync: () => Promise<number>
  start: () => void
  stop: () => void
}

/** Milliseconds. Browsers take longer timers for none at all. */
const LONGEST_TIMER = 24 * 60 * 60 * 1000

export function createOutboxSync({
  canDrain = () => true,
  drain,
  onReconnect,
  intervalMs,
}: OutboxSyncOptions): OutboxSync {
  let running: Promise<number> | null = null
  let isAskedAgain = false
  let timer: ReturnType<typeof setInterval> | undefined
  let retryTimer: ReturnType<typeof setTimeout> | undefined

  /** A short break of the connection must not cost the whole interval. */
  function planRetry({ retryAt }: DrainResult): void {
    clearTimeout(retryTimer)
    if (retryAt === undefined) return
    retryTimer = setTimeout(requestQuietly, Math.min(retryAt - Date.now(), LONGEST_TIMER))
  }

  /** Repeats the pass if it was requested during the run: it may have missed writes queued at its end. */
  async function run(): Promise<number> {
    let total = 0
    let result: DrainResult
    do {
      isAskedAgain = false
      result = await drain()
      total += result.count
    } while (isAskedAgain && !result.isBackingOff && canDrain())
    planRetry(result)
    return total
  }

  async function requestSync(): Promise<number> {
    if (!canDrain()) return 0
    if (running) isAskedAgain = true
    running ??= run().finally(() => {
      running = null
    })
    return running
  }

  const requestQuietly = (): void => {
    requestSync().catch(() => undefined) // the store has logged it, and the next request tries again
  }

  return {
    requestSync,
    start() {
      onReconnect(requestQuietly)
      onReturn(requestQuietly)
      if (intervalMs > 0) timer = setInterval(requestQuietly, intervalMs)
      requestQuietly()
    },
    stop() {
      clearInterval(timer)
      clearTimeout(retryTimer)
    },
  }
}

let installed: OutboxSync | null = null

export function installOutboxSync(create: () => OutboxSync): void {
  installed = create()
  installed.start()
}

/** Never rejects. Resolves to the number of handled writes. */
export async function requestOutboxSync(): Promise<number> {
  try {
    return (await installed?.requestSync()) ?? 0
  } catch {
    return 0 // the store has logged it, and the next request tries again
  }
}

import { onReturn } from './visit'

export interface PassResult {
  /** How many things were done. */
  count: number
  /** There is a temporary problem, so the next pass should wait. */
  isBackingOff: boolean
  /** When the next pass is due without a request. */
  retryAt?: number
}

interface PassOptions {
  canBegin?: () => boolean
  pass: () => Promise<PassResult>
  onReconnect: (callback: () => void) => unknown
  intervalMs: number
}

/** Background work that is done whenever something may be left to do. */
export interface Passes {
  /** Starts a pass or joins the running one. Resolves to the `count` of all passes until the end. */
  request: () => Promise<number>
  start: () => void
  stop: () => void
}

/** Milliseconds. Browsers take longer timers for none at all. */
const LONGEST_TIMER = 24 * 60 * 60 * 1000

export function createPasses({
  canBegin = () => true,
  pass,
  onReconnect,
  intervalMs,
}: PassOptions): Passes {
  let running: Promise<number> | null = null
  let isAskedAgain = false
  let timer: ReturnType<typeof setInterval> | undefined
  let retryTimer: ReturnType<typeof setTimeout> | undefined

  /** A short break of the connection must not cost the whole interval. */
  function planRetry({ retryAt }: PassResult): void {
    clearTimeout(retryTimer)
    if (retryAt === undefined) return
    retryTimer = setTimeout(requestQuietly, Math.min(retryAt - Date.now(), LONGEST_TIMER))
  }

  /** Repeats the pass if it was requested during the run: it may have missed what came at its end. */
  async function run(): Promise<number> {
    let total = 0
    let result: PassResult
    do {
      isAskedAgain = false
      result = await pass()
      total += result.count
    } while (isAskedAgain && !result.isBackingOff && canBegin())
    planRetry(result)
    return total
  }

  async function request(): Promise<number> {
    if (!canBegin()) return 0
    if (running) isAskedAgain = true
    running ??= run().finally(() => {
      running = null
    })
    return running
  }

  const requestQuietly = (): void => {
    request().catch(() => undefined) // the pass has told of it, and the next request tries again
  }

  return {
    request,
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

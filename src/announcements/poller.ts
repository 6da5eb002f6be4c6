/**
 * Runs a claim function on a timer, on reconnect and when the page becomes visible, with
 * concurrent requests sharing one run. The caller supplies the claim and the condition for it;
 * `start` sets up the three triggers and asks at once, and `stop` undoes them through one stored
 * release function. `request` also works directly, whether or not the timer is running.
 */
interface AnnouncementPollerOptions {
  canRequest: () => boolean
  performClaim: () => Promise<void>
  /** Returns the function that unregisters the callback. */
  onReconnect: (callback: () => void) => () => void
  intervalMs?: number
  isVisible?: () => boolean
  documentTarget?: EventTarget
}

export interface AnnouncementPoller {
  request: () => Promise<void>
  start: () => void
  stop: () => void
}

/**
 * Requests announcements every minute while the page is visible, and on reconnect; one request at a time.
 */
export function createAnnouncementPoller({
  canRequest,
  performClaim,
  onReconnect,
  intervalMs = 60_000,
  isVisible = () => document.visibilityState === 'visible',
  documentTarget = document,
}: AnnouncementPollerOptions): AnnouncementPoller {
  let running: Promise<void> | null = null
  let release: (() => void) | null = null

  async function request(): Promise<void> {
    if (!canRequest()) return
    // A call during a run joins that run instead of starting a second one. `finally` empties the
    // slot also after a rejection, so the next request starts anew.
    running ??= performClaim().finally(() => {
      running = null
    })
    await running
  }

  const requestIfVisible = (): void => {
    if (isVisible()) void request()
  }

  return {
    request,
    start() {
      const timer = setInterval(requestIfVisible, intervalMs)
      // Unlike the timer, a reconnect asks also while the page is hidden.
      const stopListening = onReconnect(() => void request())
      documentTarget.addEventListener('visibilitychange', requestIfVisible)
      release = () => {
        clearInterval(timer)
        stopListening()
        documentTarget.removeEventListener('visibilitychange', requestIfVisible)
      }
      void request()
    },
    stop() {
      release?.()
      release = null
    },
  }
}

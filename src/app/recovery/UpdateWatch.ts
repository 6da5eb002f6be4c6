import { readPublishedBuildId } from './releaseMarker'
import { WorkerRegistration } from './WorkerRegistration'
import { readWorkerBuildId } from './workers'

const INTERVAL = 60_000

interface UpdateWatchOptions {
  buildId: string
  serviceWorker: ServiceWorkerContainer
  /** During a recovery no update is offered, since its outcome is shown instead. */
  isRecovering: () => boolean
  onCheck: () => Promise<unknown>
  onUpdateReady: () => void
  /** Called when the server has withdrawn the offered release. */
  onUpdateWithdrawn: () => void
  onOfflineReady: () => void
}

/** Checks for a newer release every minute and when the page becomes visible or online. */
export class UpdateWatch {
  readonly registration: WorkerRegistration
  readonly #options: UpdateWatchOptions
  #offeredBuildId: string | null = null

  constructor(options: UpdateWatchOptions) {
    this.#options = options
    const { serviceWorker, buildId } = options
    this.registration = new WorkerRegistration(serviceWorker, buildId, (registration) => {
      if (registration.active || serviceWorker.controller) void this.announce(registration.waiting)
      else options.onOfflineReady()
    })
  }

  start(signal: AbortSignal): void {
    const check = (): void => void this.#check()
    window.addEventListener('online', check, { signal })
    document.addEventListener('visibilitychange', check, { signal })
    const timer = setInterval(check, INTERVAL)
    signal.addEventListener('abort', () => clearInterval(timer))
    check()
  }

  async #check(): Promise<void> {
    if (!navigator.onLine || document.visibilityState !== 'visible') return
    await this.#options.onCheck()
    const registration = await this.registration.ensure()
    if (!registration) return
    await this.registration.update(registration)
    await this.announce(registration.waiting)
  }

  /** Offers the waiting worker's release once, if it is the published one. */
  async announce(worker: ServiceWorker | null): Promise<void> {
    const { buildId, isRecovering, onUpdateReady, onUpdateWithdrawn } = this.#options
    const [waiting, published] = await Promise.all([
      readWorkerBuildId(worker),
      readPublishedBuildId(buildId),
    ])
    if (!published || waiting !== published || published === this.#offeredBuildId) return
    if (isRecovering()) return
    if (published === buildId) onUpdateWithdrawn()
    else onUpdateReady()
    this.#offeredBuildId = published
  }

  /** Lets a release be offered again after it couldn't be activated. */
  forgetOffer(): void {
    this.#offeredBuildId = null
  }
}

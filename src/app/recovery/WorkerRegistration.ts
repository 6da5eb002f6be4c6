import { withTimeout } from '@/core/timeout'

import { OPERATION_TIME, registerWorker } from './activateVersionedWorker'
import { leaveState, readWorkerBuildId } from './workers'

/** The workers of this origin: the one that serves the pages, and those that are to follow it. */
export class WorkerRegistration {
  readonly #container: ServiceWorkerContainer
  readonly #buildId: string
  readonly #onInstalled: (registration: ServiceWorkerRegistration) => void
  readonly #watched = new WeakSet<ServiceWorkerRegistration | ServiceWorker>()
  #finding: Promise<ServiceWorkerRegistration | undefined> | undefined

  constructor(
    container: ServiceWorkerContainer,
    buildId: string,
    onInstalled: (registration: ServiceWorkerRegistration) => void,
  ) {
    this.#container = container
    this.#buildId = buildId
    this.#onInstalled = onInstalled
  }

  /**
   * None where the browser allows no workers, or can't fetch one now. Asked anew each time: a browser ends
   * a first installation that takes minutes, and forgets it. The next one goes on with what is there.
   */
  ensure(): Promise<ServiceWorkerRegistration | undefined> {
    this.#finding ??= this.#find().finally(() => {
      this.#finding = undefined
    })
    return this.#finding
  }

  async #find(): Promise<ServiceWorkerRegistration | undefined> {
    const looking = withTimeout(
      this.#container.getRegistration('/'),
      OPERATION_TIME,
      'The browser does not tell its workers',
    )
    const found = await looking.catch(() => undefined)
    const registration = found ?? (await registerWorker(this.#container, this.#buildId))
    if (registration) this.#watch(registration)
    return registration
  }

  #watch(registration: ServiceWorkerRegistration): void {
    if (this.#watched.has(registration)) return
    this.#watched.add(registration)
    const watchInstallation = async (): Promise<void> => {
      const { installing } = registration
      if (!installing || this.#watched.has(installing)) return
      this.#watched.add(installing)
      if ((await leaveState(installing, 'installing')) === 'installed') {
        this.#onInstalled(registration)
      }
    }
    registration.addEventListener('updatefound', watchInstallation)
    void watchInstallation()
  }

  /** Asks the server for a newer worker. */
  async update(registration: ServiceWorkerRegistration): Promise<void> {
    // Asked during an installation, Chromium may never answer, nor to any later question.
    if (registration.installing) return
    const updating = registration.update()
    await withTimeout(updating, OPERATION_TIME, 'No word of a newer worker').catch(() => undefined)
  }

  /** The worker of a release that waits, or does so once it is installed, however long that takes. */
  async #findInstalled(
    registration: ServiceWorkerRegistration,
    buildId: string,
  ): Promise<ServiceWorker | null> {
    const { waiting, installing } = registration
    if ((await readWorkerBuildId(waiting)) === buildId) return waiting
    if (!installing) return null
    await leaveState(installing, 'installing')
    return this.#findInstalled(registration, buildId)
  }

  async findWaiting(
    registration: ServiceWorkerRegistration,
    buildId: string,
  ): Promise<ServiceWorker | null> {
    const found = await this.#findInstalled(registration, buildId)
    if (found) return found
    await this.update(registration)
    return this.#findInstalled(registration, buildId)
  }
}

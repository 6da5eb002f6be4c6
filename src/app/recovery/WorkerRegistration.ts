import { withTimeout } from '@/core/timeout'

import { OPERATION_TIME, registerWorker } from './activateVersionedWorker'
import { leaveState, readWorkerBuildId } from './workers'

/** The service worker registration of this origin, with its active, waiting and installing workers. */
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
   * Resolves to undefined if workers are forbidden or the script can't be loaded. Don't cache the result:
   * browsers abort a first installation that takes minutes and drop its registration. A new one continues
   * with the files already stored.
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

  /** Lets the browser check for a newer worker script. */
  async update(registration: ServiceWorkerRegistration): Promise<void> {
    // During an installation, `update()` may never settle in Chromium, nor may any later call.
    if (registration.installing) return
    const updating = registration.update()
    await withTimeout(updating, OPERATION_TIME, 'No word of a newer worker').catch(() => undefined)
  }

  /** The waiting worker of a release. Waits for a running installation, however long it takes. */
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

import { tabValues, type KeptValues } from '@/core/webStorage'

import { activateVersionedWorker, waitForController } from './activateVersionedWorker'
import { clearBootstrapRecoveryMarker, type RecoveryReason } from './bootstrapReload'
import type { RecoveryAction, RecoveryBlockReason, RecoveryOutcome } from './outcomes'
import {
  beginBuildRecoveryEpoch,
  claimTabReload,
  clearBuildRecoveryEpoch,
  clearTabReloadRecord,
  ensureTabReloadRecord,
  isEpochKey,
  markEpochActivationAttempt,
  markEpochReloadRequested,
  readBuildRecoveryEpoch,
  setEpochPhase,
  type PwaBuildRecoveryEpoch,
} from './records'
import { readPublishedBuildId } from './releaseMarker'
import { withReloadClaimLock } from './reloadClaimLock'
import { UpdateWatch } from './UpdateWatch'
import { readWorkerBuildId } from './workers'

export interface PwaRecoveryManagerOptions {
  /** The release of this page's scripts. */
  buildId: string
  serviceWorker: ServiceWorkerContainer
  /** Whether the page can be reloaded without losing input or running work. */
  canAutoReload: () => boolean
  reload?: () => void
  tabStorage?: KeptValues
  onUpdateReady: (apply: RecoveryAction) => void
  /** Called when the server has withdrawn the offered release. */
  onUpdateWithdrawn: () => void
  onReloadDeferred: (retry: RecoveryAction) => void
  onBlocked: (reason: RecoveryBlockReason) => void
  onOfflineReady: () => void
}

/**
 * Updates this page to the release published by the server. Reloads without asking only after the user has
 * pressed "update" or opened a section whose files are gone. Otherwise the update is only offered, and
 * failed checks aren't shown.
 */
export class PwaRecoveryManager {
  readonly #options: Required<PwaRecoveryManagerOptions>
  readonly #updates: UpdateWatch
  readonly #listening = new AbortController()

  /** What the user is waiting for: a section that failed to open, or the update; null: nothing. */
  #wish: 'section' | 'release' | null = null
  #reloadToSection: (() => void) | null = null
  #lacksModule = false
  #isReloading = false

  #flight: Promise<RecoveryOutcome> | null = null
  #check: Promise<RecoveryOutcome | null> | null = null
  #isCheckWanted = false

  constructor(options: PwaRecoveryManagerOptions) {
    this.#options = { reload: () => location.reload(), tabStorage: tabValues, ...options }
    this.#updates = new UpdateWatch({
      ...options,
      isRecovering: () => this.#wish !== null,
      onCheck: () => this.verifyConvergence(),
      onUpdateReady: () => options.onUpdateReady(this.retryPendingRecovery),
    })
  }

  readonly isRecoveryPending = (): boolean => this.#flight !== null || this.#isReloading

  /**
   * Starts an update after a module was missing. Returns null on pages without a service worker: there a
   * reload is enough.
   */
  requestRecovery(reason: RecoveryReason, reload?: () => void): Promise<RecoveryOutcome> | null {
    if (!this.#options.serviceWorker.controller || !navigator.onLine) return null
    if (reason === 'chunk-error') {
      this.#lacksModule = true
      this.#reloadToSection = reload ?? null
      this.#wish ??= 'section'
    }
    return this.#startRecoveryFlight(reason)
  }

  /** Called when another page was opened, so that the failed section is no longer needed. */
  forgetSection(): void {
    this.#reloadToSection = null
    if (this.#wish === 'section') this.#wish = null
  }

  /** The action of the update button. If the update can't be finished now, the button is offered again. */
  readonly retryPendingRecovery = async (): Promise<RecoveryOutcome> => {
    if (!navigator.onLine || !this.#options.canAutoReload()) return this.#defer()
    this.#wish = 'release'
    return this.#startRecoveryFlight('service-worker-update')
  }

  startAfterMount(): void {
    const { signal } = this.#listening
    const verify = (): void => void this.verifyConvergence()
    this.#options.serviceWorker.addEventListener('controllerchange', verify, { signal })
    window.addEventListener('storage', ({ key }) => isEpochKey(key) && verify(), { signal })
    this.#updates.start(signal)
  }

  dispose(): void {
    this.#listening.abort()
  }

  /** The release of the controlling worker and the published one. */
  #readBuilds(): Promise<[string | null, string | null]> {
    const { buildId, serviceWorker } = this.#options
    return Promise.all([readWorkerBuildId(serviceWorker.controller), readPublishedBuildId(buildId)])
  }

  #defer(): 'deferred' {
    this.#wish = null
    this.#options.onReloadDeferred(this.retryPendingRecovery)
    return 'deferred'
  }

  #block(reason: RecoveryBlockReason): 'blocked' {
    if (!this.#wish) return 'blocked' // not requested by the user: the next check tries again
    this.#updates.forgetOffer()
    this.#defer()
    this.#options.onBlocked(reason)
    return 'blocked'
  }

  /** Calls during a running recovery share its result. */
  #startRecoveryFlight(reason: RecoveryReason): Promise<RecoveryOutcome> {
    this.#flight ??= this.#recover(reason).finally(() => {
      this.#flight = null
    })
    return this.#flight
  }

  async #recover(reason: RecoveryReason): Promise<RecoveryOutcome> {
    try {
      const outcome = await this.#performRecovery(reason)
      // 'settled' with a waiting user: a newer release was published, or the user asked during the recovery.
      return outcome === 'settled' && this.#wish ? await this.#recover(reason) : outcome
    } catch (error) {
      console.warn('[pwa] Recovery failed:', error)
      return this.#block('runtime-recovery-failed')
    }
  }

  async #performRecovery(reason: RecoveryReason): Promise<RecoveryOutcome> {
    const [controlling, release] = await this.#readBuilds()
    if (!release) return this.#block('release-marker-unverified')
    if (release === controlling) {
      return (
        (await this.verifyConvergence()) ??
        this.#blockUnlessSuperseded(release, 'release-marker-unverified')
      )
    }
    const epoch = await withReloadClaimLock(() => {
      const begun = this.#beginEpoch(release, reason, controlling)
      return begun && setEpochPhase(begun, 'updating-worker')
    })
    if (!epoch) return this.#block('persistent-loop-breaker-unavailable')

    const { registration: workers } = this.#updates
    const registration = await workers.ensure()
    if (!registration) return this.#block('service-worker-registration-failed')
    const worker = await workers.findWaiting(registration, release)
    if (!worker) return this.#blockUnlessSuperseded(release, 'matching-service-worker-unavailable')
    if (this.#wish) return this.#applyWaitingWorker(worker, epoch)
    await this.#updates.announce(worker)
    return 'settled'
  }

  #beginEpoch(
    targetBuildId: string,
    reason: RecoveryReason,
    controlling: string | null,
  ): PwaBuildRecoveryEpoch | null {
    const { buildId } = this.#options
    const fromBuildId =
      buildId === targetBuildId ? (controlling ?? 'unversioned-controller') : buildId
    return beginBuildRecoveryEpoch({ fromBuildId, targetBuildId, reason })
  }

  async #blockUnlessSuperseded(
    target: string,
    reason: RecoveryBlockReason,
  ): Promise<RecoveryOutcome> {
    const release = await readPublishedBuildId(this.#options.buildId)
    return release && release !== target ? 'settled' : this.#block(reason)
  }

  async #applyWaitingWorker(
    worker: ServiceWorker,
    epoch: PwaBuildRecoveryEpoch,
  ): Promise<RecoveryOutcome> {
    const { canAutoReload, serviceWorker } = this.#options
    const { targetBuildId } = epoch
    if (!canAutoReload()) return this.#waitForSafety(epoch)
    const attempt = await withReloadClaimLock(() => markEpochActivationAttempt(epoch))
    if (!attempt) {
      return this.#blockUnlessSuperseded(targetBuildId, 'persistent-loop-breaker-unavailable')
    }

    const isActivated = await activateVersionedWorker(serviceWorker, worker, targetBuildId)
    const isInControl = isActivated && (await waitForController(serviceWorker, targetBuildId))
    const outcome = isInControl ? await this.verifyConvergence() : null
    if (outcome) return outcome
    await withReloadClaimLock(() => setEpochPhase(epoch, 'updating-worker'))
    return this.#blockUnlessSuperseded(
      targetBuildId,
      isActivated
        ? 'service-worker-controller-unavailable'
        : 'service-worker-activation-unacknowledged',
    )
  }

  async #waitForSafety(epoch: PwaBuildRecoveryEpoch): Promise<RecoveryOutcome> {
    await withReloadClaimLock(() => setEpochPhase(epoch, 'waiting-for-safety'))
    return this.#defer()
  }

  /**
   * Checks whether the published release's worker controls this page, and finishes the recovery if so.
   * Resolves to null if not; the caller then reports the reason.
   */
  verifyConvergence(): Promise<RecoveryOutcome | null> {
    this.#isCheckWanted = true
    this.#check ??= this.#runChecks().finally(() => {
      this.#check = null
    })
    return this.#check
  }

  async #runChecks(): Promise<RecoveryOutcome | null> {
    this.#isCheckWanted = false
    const outcome = await this.#performControllerChange()
    return this.#isCheckWanted && !this.#isReloading ? this.#runChecks() : outcome
  }

  async #performControllerChange(): Promise<RecoveryOutcome | null> {
    if (this.#isReloading) return 'reloading'
    const { buildId, canAutoReload, tabStorage } = this.#options
    const wish = this.#wish
    const [controlling, release] = await this.#readBuilds()
    if (!release || release !== controlling) return null
    if (wish !== this.#wish) return null // a recovery has begun meanwhile and checks again
    if (release === buildId) return this.#settle()
    if (!wish) return this.#defer()

    const epoch = await withReloadClaimLock(() =>
      this.#beginEpoch(release, 'service-worker-update', controlling),
    )
    if (!epoch) return this.#block('persistent-loop-breaker-unavailable')
    if (!canAutoReload()) return this.#waitForSafety(epoch)
    const pair = { fromBuildId: buildId, targetBuildId: release }
    if (!ensureTabReloadRecord(pair, tabStorage)) return this.#block('tab-loop-breaker-unavailable')
    const claimed = await withReloadClaimLock(() => markEpochReloadRequested(epoch))
    const isFirst = claimed !== null && claimTabReload(pair, tabStorage) !== null
    // Automatic reloads happen once per release; a reload requested by button is never refused.
    if (!isFirst && this.#wish !== 'release') return this.#defer()
    return canAutoReload() ? this.#reload() : this.#waitForSafety(epoch)
  }

  /** Finishes a recovery: the page runs the published release and is controlled by its worker. */
  async #settle(): Promise<RecoveryOutcome> {
    const { buildId, tabStorage, canAutoReload, onBlocked } = this.#options
    clearBootstrapRecoveryMarker()
    clearTabReloadRecord(tabStorage)
    const stored = readBuildRecoveryEpoch()
    if (stored && stored.targetBuildId !== buildId) {
      await withReloadClaimLock(() => clearBuildRecoveryEpoch(stored))
    }
    const wish = this.#wish
    this.#wish = null
    if (!wish) return 'settled'
    if (wish === 'release' && this.#lacksModule && canAutoReload()) return this.#reload()
    if (this.#lacksModule) this.#defer()
    onBlocked(
      this.#lacksModule ? 'current-release-asset-unavailable' : 'waiting-service-worker-withdrawn',
    )
    return 'blocked'
  }

  #reload(): 'reloading' {
    this.#isReloading = true
    const reload = this.#reloadToSection ?? this.#options.reload
    reload()
    return 'reloading'
  }
}

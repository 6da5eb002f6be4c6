import type { Router } from 'vue-router'

import { canAutoReload } from '@/core/canAutoReload'
import { isOffline } from '@/core/connectivity'
import { isNative } from '@/core/platform'

import ApplicationToaster from '../ApplicationToaster.vue'
import { toaster } from '../toaster'
import { scheduleBootstrapReload, setRecoveryHandler } from './bootstrapReload'
import { readBuildId } from './buildId'
import { hasNewerRelease } from './newerRelease'
import type { RecoveryAction } from './outcomes'
import { PwaRecoveryManager } from './PwaRecoveryManager'
import * as toasts from './recoveryToasts'

// Imported statically: the messages about a missing module must not need another module.
toaster.value ??= ApplicationToaster

let manager: PwaRecoveryManager | undefined

/** Opens the failed section with a page load; undefined once another page was opened. */
let openSection: (() => void) | undefined

function reloadNow(): 'reloading' {
  if (openSection) openSection()
  else location.reload()
  return 'reloading'
}

const offerReload: RecoveryAction = async () => {
  toasts.offerReload(async () => (canAutoReload() ? reloadNow() : offerReload()))
  return 'deferred'
}

/** For pages without a service worker: reloads automatically once, later only offers the reload. */
const reloadOnce: RecoveryAction = async () =>
  canAutoReload() && scheduleBootstrapReload('chunk-error', reloadNow) ? 'reloading' : offerReload()

export function recoverSection(reload: () => void): void {
  openSection = reload
  toasts.recoverVisibly(() => manager?.requestRecovery('chunk-error', reload) ?? reloadOnce())
}

/** Starts a recovery only for a newer release; otherwise the importing code just tries again. */
async function handlePreloadError(): Promise<void> {
  if (!navigator.onLine || isOffline()) return
  if (await hasNewerRelease()) void manager?.requestRecovery('preload-error')
}

function createManager(buildId: string): PwaRecoveryManager {
  return new PwaRecoveryManager({
    buildId,
    serviceWorker: navigator.serviceWorker,
    canAutoReload,
    onUpdateReady: toasts.offerUpdate,
    onUpdateWithdrawn: toasts.withdrawUpdate,
    onReloadDeferred: toasts.offerReload,
    onBlocked: toasts.showBlock,
    onOfflineReady: toasts.showOfflineReady,
  })
}

/** Keeps the page on the published release and informs the user about updates. */
export function startRuntimeRecovery(router: Router): void {
  const buildId = readBuildId()
  if (buildId && !isNative() && 'serviceWorker' in navigator) {
    manager = createManager(buildId)
    window.addEventListener('vite:preloadError', () => void handlePreloadError())
    manager.startAfterMount()
  }
  router.afterEach((_to, _from, failure) => {
    if (failure) return
    openSection = undefined
    manager?.forgetSection()
    toasts.forgetSection()
  })
  setRecoveryHandler({
    isRecoveryPending: () => manager?.isRecoveryPending() ?? false,
    recoverSection,
  })
}

import type { Router } from 'vue-router'

import { canAutoReload } from '@/core/canAutoReload'
import { isOffline } from '@/core/connectivity'
import { isNative } from '@/core/platform'

import ApplicationToaster from '../ApplicationToaster.vue'
import { toaster } from '../toaster'
import { scheduleBootstrapReload, setRecoveryHandler } from './bootstrapReload'
import { readBuildId } from './buildId'
import { hasNewerRelease } from './missingModule'
import type { RecoveryAction } from './outcomes'
import { PwaRecoveryManager } from './PwaRecoveryManager'
import * as toasts from './recoveryToasts'

// What mends a missing module must not be missing itself.
toaster.value ??= ApplicationToaster

let manager: PwaRecoveryManager | undefined

/** Leads to the section that failed, as long as no other page has opened. */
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

/** Where no worker stands between, a reload gets the published release: once by itself. */
const reloadOnce: RecoveryAction = async () =>
  canAutoReload() && scheduleBootstrapReload('chunk-error', reloadNow) ? 'reloading' : offerReload()

export function recoverSection(reload: () => void): void {
  openSection = reload
  toasts.recoverVisibly(() => manager?.requestRecovery('chunk-error', reload) ?? reloadOnce())
}

/** Whoever wanted the module tries again: it helps to look for an update only if there is one. */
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

/** Keeps the page on the published release, and its user informed. */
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

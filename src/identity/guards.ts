import type { RouteLocationNormalized, RouteLocationRaw } from 'vue-router'

import { isNetworkFailure } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { isRequestIdentityChangedError } from '@/core/identityChange'
import { trackMarketingEvent } from '@/core/marketing'

import {
  applyAuthoritativeBinding,
  assertOnlineIdentityOwner,
  fetchAuthorizationBootstrap,
  isKnownAsClient,
  registerSelfAsTrainer,
} from './authorizationBootstrap'
import { useAuthStore, type AuthStore } from './authStore'

type GuardAnswer = boolean | RouteLocationRaw
type Target = Pick<RouteLocationNormalized, 'path' | 'fullPath' | 'query'>

const CLIENT_HOME = '/c'
const TRAINER_HOME = '/'

const withReturn = (path: string, target: Target): RouteLocationRaw => ({
  path,
  query: { redirect: target.fullPath },
})

/** Loads what every page of the trainer's area needs; nobody waits for it. */
type AreaLoader = () => void
const trainerAreaLoaders = new Set<AreaLoader>()

export function onTrainerAreaEntered(load: AreaLoader): void {
  trainerAreaLoaders.add(load)
}

/** Without the server the area opens all the same, when the device holds a session for it. */
async function resumeOrExplain(
  store: AuthStore,
  target: Target,
  admit: () => GuardAnswer,
): Promise<GuardAnswer> {
  const isResumed = await store.resumeOfflineSession().catch(() => false)
  return isResumed ? admit() : withReturn('/connection', target)
}

/** Asks the server who this is and applies the answer; null for an identity that is nobody yet. */
async function verifyBinding(store: AuthStore, identityId: string): Promise<string | null> {
  const ownerKey = store.captureRequestOwnerKey()
  const hasBinding = store.authorizationScopeId !== null
  const { permissions, authorizationContext } = await fetchAuthorizationBootstrap(hasBinding)
  assertOnlineIdentityOwner(store, identityId, ownerKey)
  if (!authorizationContext) {
    if (permissions.length === 0) return null
    throw new Error('Permissions exist without an authoritative identity binding')
  }
  return applyAuthoritativeBinding(store, identityId, ownerKey, authorizationContext, permissions)
}

async function becomeTrainer(store: AuthStore, identityId: string): Promise<void> {
  try {
    const { trainerId } = await registerSelfAsTrainer()
    if (!(await verifyBinding(store, identityId))) {
      throw new Error('Missing authoritative trainer binding after provisioning')
    }
    if (store.trainerId !== trainerId) {
      throw new Error('Provisioned trainer authorization binding mismatch')
    }
    const token = store.accessToken ?? undefined
    trackMarketingEvent('trainer_registered', { properties: { trainerId } }, { token })
  } catch (error) {
    if (!isKnownAsClient(error)) throw error
    if (!(await verifyBinding(store, identityId))) {
      throw new Error('Missing authoritative client binding', { cause: error })
    }
    if (!store.isClient) {
      throw new Error('Authoritative identity type mismatch', { cause: error })
    }
  }
}

export async function trainerRouteGuard(target: Target): Promise<GuardAnswer> {
  if (target.path === TRAINER_HOME && target.query.verified === '1') {
    return { path: '/welcome', query: target.query }
  }
  const store = useAuthStore()
  if (!store.isInitialized) await store.init()
  if (!store.isAuthenticated) return withReturn('/welcome', target)
  const admitOffline = (): GuardAnswer => (store.isClient ? CLIENT_HOME : true)
  if (store.authMode === 'offline') return admitOffline()
  const identityId = store.user?.identityId
  if (!identityId) return false

  try {
    if (!store.isAuthorizationScopeVerifiedOnline && !(await verifyBinding(store, identityId))) {
      await becomeTrainer(store, identityId)
    }
    if (store.isClient) return CLIENT_HOME
    if (!store.isAuthorizationScopeVerifiedOnline || !store.trainerId) return false
    for (const load of trainerAreaLoaders) load()
    return true
  } catch (error) {
    if (isRequestIdentityChangedError(error)) return false
    if (isNetworkFailure(error)) return resumeOrExplain(store, target, admitOffline)
    console.error('Failed to initialize trainer authorization:', error)
    showApiErrorToast(error, 'Не удалось подтвердить профиль. Попробуйте обновить страницу.')
    return false
  }
}

export async function clientRouteGuard(target: Target): Promise<GuardAnswer> {
  const store = useAuthStore()
  if (!store.isInitialized) await store.init()
  if (!store.isAuthenticated) return withReturn('/welcome', target)
  const admitOffline = (): GuardAnswer => (store.isTrainer ? TRAINER_HOME : true)
  if (store.authMode === 'offline') return admitOffline()
  const identityId = store.user?.identityId
  if (!identityId) return false

  try {
    const isKnown =
      store.isAuthorizationScopeVerifiedOnline || (await verifyBinding(store, identityId)) !== null
    if (!isKnown || store.isTrainer) return TRAINER_HOME
    if (store.isClient && store.clientId) return true
  } catch (error) {
    if (isRequestIdentityChangedError(error)) return false
    if (isNetworkFailure(error)) return resumeOrExplain(store, target, admitOffline)
  }
  showApiErrorToast(null, 'Доступ запрещён. Обратитесь к тренеру для получения доступа.')
  return false
}

/** For public pages that say different things to different people; never sends anybody away. */
export async function identifyVisitor(): Promise<void> {
  const store = useAuthStore()
  try {
    await store.whenReady()
    const identityId = store.authMode === 'online' ? store.user?.identityId : null
    if (identityId && !store.isAuthorizationScopeVerifiedOnline) {
      await verifyBinding(store, identityId)
    }
  } catch {
    // The page serves strangers too.
  }
}

/** A sign-in callback is taken out of the address before any route is resolved. */
export async function createRouterAfterAuthCallback<Router>({
  hasCallback,
  consumeCallback,
  createRouter,
}: {
  hasCallback: boolean
  consumeCallback: () => Promise<unknown>
  createRouter: () => Router
}): Promise<Router> {
  if (hasCallback) await consumeCallback()
  return createRouter()
}

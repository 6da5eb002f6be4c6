import type { RouteLocationNormalized, RouteLocationRaw } from 'vue-router'

import { ApiError } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { getIdentitySignal, isRequestIdentityChangedError } from '@/core/identityChange'
import { trackMarketingEvent } from '@/core/marketing'
import { endsWithin } from '@/core/timeout'

import { confirmBinding, isKnownAsClient, registerSelfAsTrainer } from './authorizationBootstrap'
import { useAuthStore, type AuthStore } from './authStore'
import { InvalidBindingError } from './errors'
import { NO_TRAINER_PATH } from './navigation'
import { clearProfileHints } from './profileHint'

export type GuardAnswer = boolean | RouteLocationRaw
type Target = Pick<RouteLocationNormalized, 'path' | 'fullPath' | 'query'>

interface Area {
  /** Admits the person, or redirects to the area that is theirs. */
  admit: (store: AuthStore) => GuardAnswer
  /** Decides what happens to an identity that is neither trainer nor client. */
  welcomeStranger: (store: AuthStore, identityId: string) => Promise<GuardAnswer> | GuardAnswer
  explainRefusal: (error: unknown) => void
}

async function becomeTrainer(store: AuthStore, identityId: string): Promise<GuardAnswer> {
  try {
    const trainerId = await registerSelfAsTrainer()
    await confirmBinding(store, identityId)
    if (store.trainerId !== trainerId) {
      throw new InvalidBindingError('Provisioned trainer authorization binding mismatch')
    }
    const token = store.accessToken ?? undefined
    trackMarketingEvent('trainer_registered', { properties: { trainerId } }, { token })
    return true
  } catch (error) {
    if (!isKnownAsClient(error)) throw error
    if (!(await confirmBinding(store, identityId))) return NO_TRAINER_PATH
    if (store.isClient) return '/c'
    throw new InvalidBindingError('Authoritative identity type mismatch', { cause: error })
  }
}

const TRAINER_AREA: Area = {
  admit: (store) => (store.isClient ? '/c' : true),
  welcomeStranger: becomeTrainer,
  explainRefusal(error) {
    console.error('Failed to initialize trainer authorization:', error)
    showApiErrorToast(error, 'Не удалось подтвердить профиль. Попробуйте обновить страницу.')
  },
}

const CLIENT_AREA: Area = {
  admit: (store) => store.isClient || '/',
  welcomeStranger: () => '/', // the trainer's area makes an uninvited person a trainer
  explainRefusal: () =>
    showApiErrorToast(null, 'Доступ запрещён. Обратитесь к тренеру для получения доступа.'),
}

/**
 * Milliseconds after which the page opens with the device's data, if the service is slow to confirm the
 * person.
 */
const PATIENCE = 3000

const REFUSALS = [400, 403, 409, 422]

/**
 * Whether the service has refused the person. After any other failure, they may still be admitted later.
 */
const isRefusal = (error: unknown): boolean =>
  error instanceof InvalidBindingError ||
  (error instanceof ApiError && REFUSALS.includes(error.status))

/** `isOpen`: the page is visible already, so waiting for the service delays nobody. */
async function guard(area: Area, target: Target, isOpen = false): Promise<GuardAnswer> {
  const store = useAuthStore()
  if (!store.isInitialized) await store.init()
  if (store.isSessionExpired || store.isSigningOut) return false // a notice or a spinner covers the page
  const query = { redirect: target.fullPath }
  const identityId = store.user?.identityId
  if (!store.isAuthenticated || !identityId) return { path: '/welcome', query }
  const connection = { path: '/connection', query }
  // Offline, a person unknown to this device can't be assigned to an area.
  if (!store.isUnconfirmed) return store.authorizationScopeId ? area.admit(store) : connection

  const identity = getIdentitySignal()
  const confirming = confirmBinding(store, identityId)
  const patience = store.durableAuthorizationScopeId ? 0 : PATIENCE
  if (!isOpen && store.authorizationScopeId && !(await endsWithin(confirming, patience))) {
    store.trustDevice()
    return area.admit(store)
  }

  try {
    if (await confirming) return area.admit(store)
    store.handleAuthorizationScopeMismatch() // drops an outdated profile from the device
    return await area.welcomeStranger(store, identityId)
  } catch (error) {
    // The session has changed during the request, so the guard starts again.
    const hasMovedOn = identity.aborted || !store.isUnconfirmed
    if (isRequestIdentityChangedError(error) && hasMovedOn) return guard(area, target, isOpen)
    if (isRefusal(error)) {
      area.explainRefusal(error)
      clearProfileHints(identityId) // else the next page would open from the refused profile
      return false
    }
    console.warn('[auth] not confirmed:', error)
    // A person known to this device gets the stored data.
    const goesOn = store.authorizationScopeId !== null && (await store.resumeOfflineSession())
    return goesOn ? area.admit(store) : connection
  }
}

export async function trainerRouteGuard(target: Target): Promise<GuardAnswer> {
  const isVerifiedReturn = target.path === '/' && target.query.verified === '1'
  return isVerifiedReturn ? { path: '/welcome', query: target.query } : guard(TRAINER_AREA, target)
}

export const clientRouteGuard = (target: Target): Promise<GuardAnswer> => guard(CLIENT_AREA, target)

/** Runs the open page's guard again. Null for public pages, which have no guard. */
export function recheckRoute(route: RouteLocationNormalized): Promise<GuardAnswer> | null {
  const isGuardedBy = (routeGuard: unknown): boolean =>
    route.matched.some(({ beforeEnter }) => beforeEnter === routeGuard)
  if (isGuardedBy(clientRouteGuard)) return guard(CLIENT_AREA, route, true)
  return isGuardedBy(trainerRouteGuard) ? guard(TRAINER_AREA, route, true) : null
}

/**
 * Finds out who is signed in, for public pages whose content depends on it. Never redirects. Resolves to
 * false for people whom the service knows as neither trainer nor client, and whose requests it refuses.
 */
export async function identifyVisitor(): Promise<boolean> {
  const store = useAuthStore()
  try {
    await store.whenReady()
    if (!store.user || !store.isUnconfirmed) return true
    return await confirmBinding(store, store.user.identityId)
  } catch {
    return true // the page also works for unknown visitors
  }
}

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
  /** Lets in whom the session names, or sends them to their own area. */
  admit: (store: AuthStore) => GuardAnswer
  /** For an identity that is nobody in the business. */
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
  welcomeStranger: () => '/', // whom nobody has invited becomes a trainer there
  explainRefusal: () =>
    showApiErrorToast(null, 'Доступ запрещён. Обратитесь к тренеру для получения доступа.'),
}

/** How long people look at the splash for a slow service, when the device knows them. */
const PATIENCE = 3000

const REFUSALS = [400, 403, 409, 422]

/** Any other failure only means that the service can't tell now. */
const isRefusal = (error: unknown): boolean =>
  error instanceof InvalidBindingError ||
  (error instanceof ApiError && REFUSALS.includes(error.status))

/** An open page has time for the service's word; whoever wants to enter has not. */
async function guard(area: Area, target: Target, isOpen = false): Promise<GuardAnswer> {
  const store = useAuthStore()
  if (!store.isInitialized) await store.init()
  if (store.isSessionExpired || store.isSigningOut) return false // that has a word of its own
  const query = { redirect: target.fullPath }
  const identityId = store.user?.identityId
  if (!store.isAuthenticated || !identityId) return { path: '/welcome', query }
  const connection = { path: '/connection', query }
  // Offline, neither area has anything for those whom the device can't place.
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
    store.handleAuthorizationScopeMismatch() // the device may still know whose client this was
    return await area.welcomeStranger(store, identityId)
  } catch (error) {
    // The session has moved on under the question: it is another one now.
    const hasMovedOn = identity.aborted || !store.isUnconfirmed
    if (isRequestIdentityChangedError(error) && hasMovedOn) return guard(area, target, isOpen)
    if (isRefusal(error)) {
      area.explainRefusal(error)
      clearProfileHints(identityId) // or the next page would open on it, until it is refused again
      return false
    }
    console.warn('[auth] not confirmed:', error)
    // The area opens all the same, when the device knows whose it is.
    const goesOn = store.authorizationScopeId !== null && (await store.resumeOfflineSession())
    return goesOn ? area.admit(store) : connection
  }
}

export async function trainerRouteGuard(target: Target): Promise<GuardAnswer> {
  const isVerifiedReturn = target.path === '/' && target.query.verified === '1'
  return isVerifiedReturn ? { path: '/welcome', query: target.query } : guard(TRAINER_AREA, target)
}

export const clientRouteGuard = (target: Target): Promise<GuardAnswer> => guard(CLIENT_AREA, target)

/** Asks again for the page that is open; public pages ask by themselves, where it matters to them. */
export function recheckRoute(route: RouteLocationNormalized): Promise<GuardAnswer> | null {
  const isGuardedBy = (routeGuard: unknown): boolean =>
    route.matched.some(({ beforeEnter }) => beforeEnter === routeGuard)
  if (isGuardedBy(clientRouteGuard)) return guard(CLIENT_AREA, route, true)
  return isGuardedBy(trainerRouteGuard) ? guard(TRAINER_AREA, route, true) : null
}

/** For public pages that say different things to different people; never sends anybody away. */
export async function identifyVisitor(): Promise<void> {
  const store = useAuthStore()
  try {
    await store.whenReady()
    if (store.user && store.isUnconfirmed) await confirmBinding(store, store.user.identityId)
  } catch {
    // The page serves strangers too.
  }
}

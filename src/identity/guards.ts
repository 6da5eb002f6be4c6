import type { RouteLocationNormalized, RouteLocationRaw } from 'vue-router'

import { isNetworkFailure } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { isRequestIdentityChangedError } from '@/core/identityChange'
import { trackMarketingEvent } from '@/core/marketing'

import { confirmBinding, isKnownAsClient, registerSelfAsTrainer } from './authorizationBootstrap'
import { useAuthStore, type AuthStore } from './authStore'

export type GuardAnswer = boolean | RouteLocationRaw
type Target = Pick<RouteLocationNormalized, 'path' | 'fullPath' | 'query'>

interface Area {
  /** Lets in whom the session names, or sends them to their own area. */
  admit: (store: AuthStore) => GuardAnswer
  /** For an identity that the server does not know yet. */
  welcomeStranger: (store: AuthStore, identityId: string) => Promise<void> | void
  explainRefusal: (error: unknown) => void
}

async function becomeTrainer(store: AuthStore, identityId: string): Promise<void> {
  try {
    const trainerId = await registerSelfAsTrainer()
    await confirmBinding(store, identityId)
    if (store.trainerId !== trainerId) {
      throw new Error('Provisioned trainer authorization binding mismatch')
    }
    const token = store.accessToken ?? undefined
    trackMarketingEvent('trainer_registered', { properties: { trainerId } }, { token })
  } catch (error) {
    if (!isKnownAsClient(error)) throw error
    await confirmBinding(store, identityId)
    if (!store.isClient) {
      throw new Error('Authoritative identity type mismatch', { cause: error })
    }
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
  // Whom nobody has invited yet becomes a trainer there.
  admit: (store) => store.isClient || (store.authMode === 'offline' && !store.isTrainer) || '/',
  welcomeStranger: () => undefined,
  explainRefusal: () =>
    showApiErrorToast(null, 'Доступ запрещён. Обратитесь к тренеру для получения доступа.'),
}

async function guard(area: Area, target: Target): Promise<GuardAnswer> {
  const store = useAuthStore()
  if (!store.isInitialized) await store.init()
  if (store.isSessionExpired || store.isSigningOut) return false // that has a word of its own
  const query = { redirect: target.fullPath }
  const identityId = store.user?.identityId
  if (!store.isAuthenticated || !identityId) return { path: '/welcome', query }
  if (!store.isUnconfirmed) return area.admit(store)

  try {
    const isKnown = await confirmBinding(store, identityId)
    if (!isKnown) await area.welcomeStranger(store, identityId)
    return area.admit(store)
  } catch (error) {
    // The session has moved on under the question: it is another one now.
    if (isRequestIdentityChangedError(error)) return guard(area, target)
    if (isNetworkFailure(error)) {
      // Without the server the area opens all the same, when the device holds a session for it.
      return (await store.resumeOfflineSession())
        ? area.admit(store)
        : { path: '/connection', query }
    }
    area.explainRefusal(error)
    return false
  }
}

export async function trainerRouteGuard(target: Target): Promise<GuardAnswer> {
  const isVerifiedReturn = target.path === '/' && target.query.verified === '1'
  return isVerifiedReturn ? { path: '/welcome', query: target.query } : guard(TRAINER_AREA, target)
}

export const clientRouteGuard = (target: Target): Promise<GuardAnswer> => guard(CLIENT_AREA, target)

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

/*
 * Narrows the auth store to what the rest of the app needs: live refs to its state and two of its
 * functions.
 */
import { storeToRefs } from 'pinia'
import { readonly, type Ref } from 'vue'

import { useAuthStore, type AuthUser } from './authStore'

export interface SignedInPerson {
  user: Readonly<Ref<AuthUser | null>>
  isAuthenticated: Readonly<Ref<boolean>>
  trainerId: Readonly<Ref<string | null>>
  accessToken: Readonly<Ref<string | null>>
  hasPermission: (permission: string) => boolean
  logout: () => Promise<void>
}

/** Read-only access to the signed-in person. */
export function useAuth(): SignedInPerson {
  const store = useAuthStore()
  // Plain destructuring would copy the values of the moment. `storeToRefs` keeps them live but
  // skips functions, which are therefore taken from the store itself.
  const { user, isAuthenticated, trainerId, accessToken } = storeToRefs(store)
  return {
    user,
    isAuthenticated: readonly(isAuthenticated),
    trainerId: readonly(trainerId),
    accessToken: readonly(accessToken),
    hasPermission: store.hasPermission,
    logout: store.logout,
  }
}

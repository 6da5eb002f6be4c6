/*
 * Connects the list of registered devices to the query cache. Loading the list also compares it
 * with the registration id stored here, and if the service no longer knows that id, the device's
 * registration is brought up to date in the background. Removing a device marks the push token
 * queries as stale, so the list is loaded again.
 */
import { useQuery } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { useAuthStore } from '@/identity/authStore'

import { pushApi } from './api'
import { deleteRegistration, keepDeviceRegistered } from './device'
import { getStoredPushRegistrationId } from './registration'

/** The person's registered devices. If this one is missing, it is registered anew or pushes are off here. */
export function usePushDevices() {
  const auth = useAuthStore()
  return useQuery({
    queryKey: queryKeys.pushTokens.mine(),
    staleTime: 0, // other devices may change the list
    async queryFn({ signal }) {
      const ownerId = auth.durableAuthorizationScopeId
      // Read before the request, so that the answer is compared with the id that was stored when
      // it was asked for.
      const ownId = getStoredPushRegistrationId(ownerId)
      const devices = await pushApi.getMine(signal)
      const isRemoved = ownId !== null && !devices.some(({ id }) => id === ownId)
      // The id may be replaced or cleared while the request runs; the list then says nothing about
      // the current one, and acting on it could register the device needlessly.
      const isUnchanged = getStoredPushRegistrationId(ownerId) === ownId
      if (ownerId && isRemoved && isUnchanged) {
        // Not awaited: the list is returned at once, and a failed registration doesn't fail the
        // query.
        keepDeviceRegistered(ownerId).catch((error: unknown) =>
          console.warn('[push] registration failed:', error),
        )
      }
      return devices
    },
  })
}

export const useRemovePushDevice = () =>
  useWrite({
    write: deleteRegistration,
    ifLost: 'sendAgain',
    listStale: () => [queryKeys.pushTokens.all()],
    failure: 'Не удалось удалить устройство',
  })

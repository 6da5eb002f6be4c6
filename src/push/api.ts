/*
 * Talks to the service about push registrations: creating one for a token, deleting one by its id
 * and listing those of the signed-in person.
 */
import { apiClient, readJson, readList, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'

import type { PushPlatform } from './registration'

/**
 * The service takes the platform as a number but lists it as text, see `PushDevice`. The `Record`
 * type demands a number for each platform.
 */
const PLATFORM_VALUES: Readonly<Record<PushPlatform, number>> = { web: 1, android: 2, ios: 3 }

interface PushRegistration {
  registrationId: string
  restTimerRevision: number
}

/** A device registered for push notifications. */
export interface PushDevice {
  id: string
  platform: string
  createdOnUtc: string
  /**
   * Null if the service knows no user agent for the device.
   */
  userAgent: string | null
}

export const pushApi = {
  register: (token: string, platform: PushPlatform): Promise<PushRegistration> =>
    readJson(
      apiClient.post('notifications/push-tokens', {
        json: {
          token,
          platformValue: PLATFORM_VALUES[platform],
          userAgent: navigator.userAgent,
        },
      }),
    ),
  deleteById: (id: string): Promise<void> =>
    readVoid(apiClient.delete(pathTo`notifications/push-tokens/${id}`)),
  getMine: (signal?: AbortSignal): Promise<PushDevice[]> =>
    readList(apiClient.get('notifications/push-tokens/me', { signal })),
}

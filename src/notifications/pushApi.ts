/*
 * Registers this browser's push token and returns the registration id and rest timer revision that
 * the service answers with.
 */
import { apiClient, readJson } from '@/core/http'

const WEB = 1

interface PushRegistration {
  registrationId: string
  restTimerRevision: number
}

export const pushApi = {
  register: (token: string): Promise<PushRegistration> =>
    readJson(
      apiClient.post('notifications/push-tokens', {
        json: { token, platformValue: WEB, userAgent: navigator.userAgent },
      }),
    ),
}

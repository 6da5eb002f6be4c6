/*
 * Gives the rest timer a callback that subscribes to push notifications, where an error becomes a
 * toast and the answer false.
 */
import { getErrorMessage } from '@/core/errors'
import { usePushNotifications } from '@/notifications/usePushNotifications'
import { toast } from '@/ui/toast'

import { useRestTimer } from './useRestTimer'

/** Turns the background signal on, with the questions that the device asks. */
export function useSignalConsent(): () => Promise<void> {
  const { enableSignal } = useRestTimer()
  const { subscribe } = usePushNotifications()

  async function trySubscribing(): Promise<boolean> {
    try {
      // Without the await, a rejection would leave through the returned promise and skip the
      // catch.
      return await subscribe()
    } catch (error) {
      toast.error(getErrorMessage(error, 'Не удалось включить сигнал. Попробуйте ещё раз.'))
      return false
    }
  }
  return () => enableSignal(trySubscribing)
}

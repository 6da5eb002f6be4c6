/*
 * Gives a button the action that enables the signal and a flag for its progress. `enable` passes
 * `trySubscribing` to the timer, then reads the status that the timer has stored.
 */
import { computed, ref } from 'vue'

import { getErrorMessage } from '@/core/errors'
import { usePushNotifications } from '@/push/usePushNotifications'
import { toast } from '@/ui/toast'

import { useRestTimer } from './useRestTimer'

/** Switches the background signal on, which makes the browser ask for permission. */
export function useSignalConsent() {
  const { enableSignal, signalStatus } = useRestTimer()
  const { subscribe, isAsking } = usePushNotifications()
  const isEnabling = ref(false)

  // Turns a failure into `false` after telling the user, so `enableSignal` gets an answer either
  // way.
  async function trySubscribing(): Promise<boolean> {
    try {
      return await subscribe()
    } catch (error) {
      toast.error(getErrorMessage(error, 'Не удалось включить сигнал. Попробуйте ещё раз.'))
      return false
    }
  }

  async function enable(): Promise<void> {
    isEnabling.value = true
    await enableSignal(trySubscribing).finally(() => (isEnabling.value = false))
    if (signalStatus.value !== 'permission-denied') return
    toast.warning('Разрешите Palvano уведомления в настройках браузера или устройства')
  }
  // Not set while the permission question itself is open.
  return { enable, isEnabling: computed(() => isEnabling.value && !isAsking.value) }
}

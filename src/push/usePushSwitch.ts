/*
 * Turns the push state into a status text and the attributes of a switch, and a flip of that
 * switch into subscribing or unsubscribing with a toast for the outcome. The switch shows `state`
 * and not the flip itself, so a refused request leaves it off.
 */
import { computed, onMounted, ref } from 'vue'

import { isNetworkFailure } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { isNative } from '@/core/platform'
import { toast } from '@/ui/toast'

import { usePushNotifications } from './usePushNotifications'

/**
 * Read once as the module loads, since `STATUSES` is built at that moment too.
 */
const isShell = isNative()

const STATUSES = {
  requesting: 'Запрашиваем разрешение…',
  subscribed: 'Подключено',
  denied: isShell
    ? 'Уведомления запрещены в настройках устройства'
    : 'Уведомления запрещены в настройках браузера',
  unsupported: 'Ваш браузер не поддерживает push-уведомления',
  idle: 'Выключено',
} as const

const FAILURE = 'Не удалось изменить настройки уведомлений'

/** State and attributes of the switch for pushes on this device. */
export function usePushSwitch() {
  const { state, isAsking, errorMessage, initialize, subscribe, unsubscribe } =
    usePushNotifications()
  const isChanging = ref(false)
  // `isAsking` outweighs the other conditions: while it is true the switch stays enabled, and a
  // flip passes the guard in `change`, even with the state at `requesting`.
  const isFixed = computed(
    () =>
      !isAsking.value &&
      (isChanging.value || ['unsupported', 'denied', 'requesting'].includes(state.value)),
  )
  onMounted(initialize)

  async function switchOn(): Promise<void> {
    // In a shell a false result leads to the settings toast whatever the state; in a browser it
    // stays silent unless the state is `denied`.
    if (await subscribe()) toast.success('Push-уведомления включены')
    else if (isShell) toast.error('Разрешите уведомления в настройках устройства')
    else if (state.value === 'denied') toast.error('Разрешите уведомления в настройках браузера')
  }

  async function switchOff(): Promise<void> {
    // If this rejects, the success toast is skipped and `change` reports the failure.
    await unsubscribe()
    toast.success('Push-уведомления отключены')
  }

  async function change(isWanted: boolean): Promise<void> {
    if (isFixed.value) return
    isChanging.value = true
    try {
      await (isWanted ? switchOn() : switchOff()) // nothing may be awaited before: see `subscribe`
    } catch (error) {
      if (isNetworkFailure(error)) toast.error(FAILURE)
      else showApiErrorToast(error, FAILURE)
    } finally {
      isChanging.value = false
    }
  }

  return {
    state,
    status: computed(() => STATUSES[state.value]),
    errorMessage,
    /** The attributes of the switch. */
    control: computed(() => ({
      'aria-label': 'Push-уведомления',
      modelValue: state.value === 'subscribed',
      disabled: isFixed.value,
      'onUpdate:modelValue': change,
    })),
  }
}

export type PushSwitch = ReturnType<typeof usePushSwitch>

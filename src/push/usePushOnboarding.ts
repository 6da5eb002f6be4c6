/*
 * Decides between a dialog, a banner and no offer from the account, the system's permission, the
 * push state and the rests kept for each owner. `enable` runs the subscription once an offer is
 * accepted, and `putOff` stores a rest that `offer` consults. Without an owner id nothing is
 * offered or stored.
 */
import { computed, ref } from 'vue'

import { isNetworkFailure } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { isNative } from '@/core/platform'
import { useAuthStore } from '@/identity/authStore'
import { toast } from '@/ui/toast'

import { isOfferPutOff, putOfferOff } from './offerRests'
import { isPushOptedOut } from './optOut'
import { getPushPermission } from './permission'
import { usePushNotifications } from './usePushNotifications'

const FAILURE = 'Не удалось включить уведомления'

/** Offers pushes in native shells where they are off, unless the user has switched them off. */
export function usePushOnboarding() {
  const auth = useAuthStore()
  const { state, subscribe } = usePushNotifications()
  const isEnabling = ref(false)

  const offer = computed((): 'dialog' | 'banner' | null => {
    const ownerId = auth.durableAuthorizationScopeId
    const permission = getPushPermission()
    if (!isNative() || !ownerId || !permission) return null
    // `requesting`, `subscribed` and `unsupported` leave nothing to offer. `denied` stays in,
    // because `enable` then points the user to the device's settings.
    if ((state.value !== 'idle' && state.value !== 'denied') || isPushOptedOut(ownerId)) return null
    // The dialog needs a system that can still ask. Once put off, it gives way to the banner,
    // which rests separately.
    if (permission === 'prompt' && !isOfferPutOff(ownerId, 'dialogDismissedAt')) return 'dialog'
    return isOfferPutOff(ownerId, 'bannerDismissedAt') ? null : 'banner'
  })

  function putOff(offer: 'dialog' | 'banner'): void {
    const ownerId = auth.durableAuthorizationScopeId
    if (ownerId) putOfferOff(ownerId, `${offer}DismissedAt`)
  }

  async function enable(): Promise<void> {
    // A second tap during a pending call must not subscribe again.
    if (isEnabling.value) return
    isEnabling.value = true
    try {
      if (await subscribe()) toast.success('Уведомления включены')
      else if (getPushPermission() === 'prompt') putOff('dialog') // the system's prompt was dismissed
      else if (state.value === 'denied')
        toast.error('Разрешите уведомления в настройках устройства')
    } catch (error) {
      if (isNetworkFailure(error)) toast.error(FAILURE)
      else showApiErrorToast(error, FAILURE)
    } finally {
      isEnabling.value = false
    }
  }

  return { offer, isEnabling, enable, putOff }
}

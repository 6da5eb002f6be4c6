import { computed, ref } from 'vue'

import { getNativeApp } from '@/core/nativeApp'

let isAppActive = true

const isVisible = (): boolean => isAppActive && document.visibilityState === 'visible'

/** Since when the page is visible, in epoch milliseconds; null while it is hidden. */
export const inFrontSince = ref<number | null>(isVisible() ? Date.now() : null)
export const isInFront = computed(() => inFrontSince.value !== null)

export function updateInFront(): void {
  if (isVisible() !== isInFront.value) inFrontSince.value = isVisible() ? Date.now() : null
}

/** Native shells report a change of visibility earlier than `visibilitychange` does. */
export function followNativeApp(): void {
  getNativeApp().addListener('appStateChange', ({ isActive }) => {
    isAppActive = isActive
    updateInFront()
  })
}

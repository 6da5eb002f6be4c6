import { computed, ref } from 'vue'

import { getNativeApp } from '@/core/nativeApp'

let isAppActive = true

const isVisible = (): boolean => isAppActive && document.visibilityState === 'visible'

/** When people began to look at this page; null while they don't. */
export const inFrontSince = ref<number | null>(isVisible() ? Date.now() : null)
export const isInFront = computed(() => inFrontSince.value !== null)

export function updateInFront(): void {
  if (isVisible() !== isInFront.value) inFrontSince.value = isVisible() ? Date.now() : null
}

/** Native shells tell of it earlier than their web view does. */
export function followNativeApp(): void {
  getNativeApp().addListener('appStateChange', ({ isActive }) => {
    isAppActive = isActive
    updateInFront()
  })
}

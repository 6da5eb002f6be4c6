import { shallowRef, type Component } from 'vue'

import type { toast } from '@/ui/toast'

type Toast = typeof toast

/** On public pages it comes with the first toast, or for whoever does something there. */
export const toaster = shallowRef<Component | null>(null)

export async function loadToaster(): Promise<void> {
  try {
    toaster.value ??= (await import('./ApplicationToaster.vue')).default
  } catch {
    // Not reachable without a network: the next toast tries again.
  }
}

export function loadToasterOnUse(): void {
  for (const event of ['pointerdown', 'keydown']) {
    window.addEventListener(event, loadToaster, { once: true, capture: true })
  }
}

/** For toasts of those who load as little as they can. */
export async function callToast(show: (toast: Toast) => void): Promise<void> {
  await loadToaster()
  if (!toaster.value) return
  const { toast } = await import('@/ui/toast')
  show(toast)
}

export function showErrorToast(text: string): void {
  void callToast((toast) => toast.error(text))
}

export function hideErrorToast(text: string): void {
  void callToast((toast) => toast.takeBack(text))
}

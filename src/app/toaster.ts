import { shallowRef, type Component } from 'vue'

import type { toast } from '@/ui/toast'

type Toast = typeof toast

/** The toaster's component. On public pages it is loaded with the first toast or user interaction. */
export const toaster = shallowRef<Component | null>(null)

export async function loadToaster(): Promise<void> {
  try {
    toaster.value ??= (await import('./ApplicationToaster.vue')).default
  } catch {
    // Can't be loaded without a network; the next toast tries again.
  }
}

export function loadToasterOnUse(): void {
  for (const event of ['pointerdown', 'keydown']) {
    window.addEventListener(event, loadToaster, { once: true, capture: true })
  }
}

/** Shows a toast from modules that must not import the toaster, to keep the entry script small. */
export async function callToast(show: (toast: Toast) => void): Promise<void> {
  await loadToaster()
  if (!toaster.value) return
  const { toast } = await import('@/ui/toast')
  show(toast)
}

export function showErrorToast(text: string): void {
  void callToast((toast) => toast.error(text))
}

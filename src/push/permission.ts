import { ref } from 'vue'

import { getNativePush } from '@/core/nativePush'
import { isNative } from '@/core/platform'

import { inStep } from './steps'

type PushPermission = 'granted' | 'denied' | 'prompt'

const toPermission = (answer: string): PushPermission =>
  answer === 'granted' || answer === 'denied' ? answer : 'prompt'

/** The last answer of the native shell, which is asynchronous; browsers have a property for it. */
const shellPermission = ref<PushPermission | null>(null)

/** Reads the permission without a prompt; null while unknown. */
export function getPushPermission(): PushPermission | null {
  if (isNative()) return shellPermission.value
  return 'Notification' in window ? toPermission(Notification.permission) : 'denied'
}

async function readShellPermission(): Promise<void> {
  try {
    const { receive } = await getNativePush().checkPermissions()
    shellPermission.value = toPermission(receive)
  } catch (error) {
    console.warn('[push] permission check failed:', error)
    shellPermission.value = null
  }
}

/**
 * Reads the permission again when the application becomes visible: it may be changed in system settings.
 */
export function followShellPermission(): void {
  void readShellPermission()
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') void readShellPermission()
  })
}

async function askInShell(): Promise<boolean> {
  const { receive } = await getNativePush().requestPermissions()
  shellPermission.value = toPermission(receive)
  return receive === 'granted'
}

/** Must be called directly in the click handler: later, some browsers refuse the prompt. */
export async function askForPushPermission(): Promise<boolean> {
  if (isNative()) return inStep('requestPermissions', askInShell)
  return (await Notification.requestPermission()) === 'granted'
}

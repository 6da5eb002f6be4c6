import { ref } from 'vue'

import { getNativePush } from '@/core/nativePush'
import { isNative } from '@/core/platform'

import { inStep } from './steps'

type PushPermission = 'granted' | 'denied' | 'prompt'

const toPermission = (answer: string): PushPermission =>
  answer === 'granted' || answer === 'denied' ? answer : 'prompt'

/** What a shell has answered last. It has to be asked, a browser just tells. */
const shellPermission = ref<PushPermission | null>(null)

/** Without asking people; null while it is not known. */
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

/** People also change it in the system's settings, and come back. */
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

/** To be called in the press itself: later, some browsers refuse to ask. */
export async function askForPushPermission(): Promise<boolean> {
  if (isNative()) return inStep('requestPermissions', askInShell)
  return (await Notification.requestPermission()) === 'granted'
}

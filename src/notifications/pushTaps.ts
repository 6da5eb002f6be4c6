import { shallowRef } from 'vue'

import { registerIdentityBoundStore } from '@/core/identityChange'
import { getNativePush } from '@/core/nativePush'

import { readPushData, type PushData } from './worker/push'

/** Later people have gone on with something else. */
export const TAP_LIFE = 120_000

interface Tap {
  data: PushData
  at: number
}

/** A tap may start the application: it waits until somebody is signed in. */
const waitingTap = shallowRef<Tap | null>(null)
registerIdentityBoundStore('tapped push', () => (waitingTap.value = null))

/** What was tapped last, by its id or all that it says: shells tell of some taps twice. */
let latest = { text: '', at: 0 }

function keepTap(value: unknown): void {
  const data = readPushData(value)
  const text = data.notificationId ?? JSON.stringify(data)
  const at = Date.now()
  const isRepeated = text === latest.text && at - latest.at < TAP_LIFE
  if (isRepeated) return
  latest = { text, at }
  waitingTap.value = { data, at }
}

/** Has to listen before anything else takes its time. */
export async function capturePushTaps(): Promise<void> {
  try {
    await getNativePush().addListener('notificationActionPerformed', ({ notification }) =>
      keepTap(notification.data),
    )
  } catch (error) {
    console.warn('[push] Не удалось подключить обработчик нажатия', error)
  }
}

export const hasPushTap = (): boolean => waitingTap.value !== null

export function takePushTap(): PushData | null {
  const tap = waitingTap.value
  waitingTap.value = null
  return tap && Date.now() - tap.at < TAP_LIFE ? tap.data : null
}

import { shallowRef } from 'vue'

import { registerIdentityBoundStore } from '@/core/identityChange'
import { getNativePush } from '@/core/nativePush'

import { readPushData, type PushData } from './worker/push'

/** Milliseconds after which a tap is ignored, as the user has gone on to something else. */
export const TAP_LIFE = 120_000

interface Tap {
  data: PushData
  at: number
}

/** A tap that started the application, kept until the session is restored. */
const waitingTap = shallowRef<Tap | null>(null)
registerIdentityBoundStore('tapped push', () => (waitingTap.value = null))

/** The last tap, by id or content, to ignore repeated reports: shells send some taps twice. */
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

/** Call it first at the start, or the tap that started the application may be missed. */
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

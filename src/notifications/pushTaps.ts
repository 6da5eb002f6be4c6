import { shallowRef } from 'vue'

import { identifyRestTap, noteFollowedTap, wasTapFollowed } from '@/core/followedTap'
import { registerIdentityBoundStore } from '@/core/identityChange'
import { getNativePush, type TappedPush } from '@/core/nativePush'

import { isRestTimerPush, readPushData, type PushData } from './worker/push'

/** Milliseconds after which a tap is ignored, as the user has gone on to something else. */
export const TAP_LIFE = 120_000

interface Tap {
  id: string
  data: PushData
  at: number
}

/** A tap that started the application, kept until the session is restored. */
const waitingTap = shallowRef<Tap | null>(null)
registerIdentityBoundStore('tapped push', () => (waitingTap.value = null))

function identify(data: PushData, pushId: string | undefined): string {
  if (isRestTimerPush(data)) return identifyRestTap(data)
  return pushId ?? data.notificationId ?? JSON.stringify(data)
}

/** Shells report some taps twice. */
let latestId = ''

function keepTap({ id: pushId, data: content }: TappedPush): void {
  const data = readPushData(content)
  const id = identify(data, pushId)
  if (id === latestId || wasTapFollowed(id)) return
  latestId = id
  waitingTap.value = { id, data, at: Date.now() }
}

/** Call it first at the start, or the tap that started the application may be missed. */
export async function capturePushTaps(): Promise<void> {
  try {
    await getNativePush().addListener('notificationActionPerformed', ({ notification }) =>
      keepTap(notification),
    )
  } catch (error) {
    console.warn('[push] Не удалось подключить обработчик нажатия', error)
  }
}

export const hasPushTap = (): boolean => waitingTap.value !== null

export function takePushTap(): PushData | null {
  const tap = waitingTap.value
  waitingTap.value = null
  if (!tap || Date.now() - tap.at >= TAP_LIFE) return null
  noteFollowedTap(tap.id)
  return tap.data
}

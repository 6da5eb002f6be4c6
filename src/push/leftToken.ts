import { useConnectivity } from '@/core/connectivity'
import { whenIdle } from '@/core/idle'

import { silenceLeftDevice } from './device'

/** Drops the push token left by a sign-out without a connection, now and after every reconnect. */
export function dropLeftToken(): void {
  const drop = (): void => whenIdle(() => void silenceLeftDevice())
  drop()
  useConnectivity().onReconnect(drop)
}

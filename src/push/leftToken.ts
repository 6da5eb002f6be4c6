import { useConnectivity } from '@/core/connectivity'
import { whenIdle } from '@/core/idle'

import { silenceLeftDevice } from './device'

/** Retries dropping the token of a signed-out person, also if nobody signs in again. */
export function dropLeftToken(): void {
  const drop = (): void => whenIdle(() => void silenceLeftDevice())
  drop()
  useConnectivity().onReconnect(drop)
}

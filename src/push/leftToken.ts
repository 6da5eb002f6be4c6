import { useConnectivity } from '@/core/connectivity'
import { whenIdle } from '@/core/idle'

import { silenceLeftDevice } from './device'

/** Also when nobody signs in again. */
export function dropLeftToken(): void {
  const drop = (): void => whenIdle(() => void silenceLeftDevice())
  drop()
  useConnectivity().onReconnect(drop)
}

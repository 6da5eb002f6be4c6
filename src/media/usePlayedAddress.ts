import { useEventListener } from '@vueuse/core'
import { watch, type Ref } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { fileOf, useSignedAddress } from '@/ui/useSignedAddress'

/**
 * The address for a player, which goes on at the same position when a new address takes over and when the
 * connection is back.
 */
export function usePlayedAddress(
  player: Readonly<Ref<HTMLMediaElement | null>>,
  getNewest: () => string,
) {
  const { address, hasFailed, replace } = useSignedAddress(getNewest)
  let reached: { position: number; wasPlaying: boolean } | undefined

  /** To be called before the player loads anew, by which it loses its position. */
  function remember({ currentTime: position, paused }: HTMLMediaElement): void {
    reached ??= { position, wasPlaying: !paused }
  }
  watch(address, (next, former) => {
    if (fileOf(next) !== fileOf(former)) reached = undefined
    else if (player.value) remember(player.value)
  })
  watch(useConnectivity().status, () => {
    if (!player.value?.error) return
    remember(player.value)
    player.value.load()
  })

  useEventListener(player, 'error', replace)
  useEventListener(player, 'loadedmetadata', () => (hasFailed.value = false))
  useEventListener(player, ['loadedmetadata', 'durationchange', 'seeked'], () => {
    // `useAudioPlayback` jumps to the end to find out how long a recording is.
    if (!reached || !player.value || player.value.seeking) return
    const { position, wasPlaying } = reached
    reached = undefined
    player.value.currentTime = position
    if (wasPlaying) player.value.play().catch(() => undefined) // it then stays paused
  })

  return address
}

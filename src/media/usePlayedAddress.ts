import { useEventListener } from '@vueuse/core'
import { watch, type Ref } from 'vue'

import { fileOf, useSignedAddress } from '@/ui/useSignedAddress'

/** The address for a player, which goes on at the same position when a new address takes over. */
export function usePlayedAddress(
  player: Readonly<Ref<HTMLMediaElement | null>>,
  getNewest: () => string,
) {
  const { address, replace } = useSignedAddress(getNewest)
  let reached: { position: number; wasPlaying: boolean } | undefined

  // Before the player gets the new address, by which it loses its position.
  watch(address, (next, former) => {
    if (fileOf(next) !== fileOf(former)) reached = undefined
    else if (player.value) {
      const { currentTime: position, paused } = player.value
      reached ??= { position, wasPlaying: !paused }
    }
  })

  useEventListener(player, 'error', replace)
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

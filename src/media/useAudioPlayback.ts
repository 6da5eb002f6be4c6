import { useEventListener } from '@vueuse/core'
import { ref, type Ref } from 'vue'

/** Behind the end of any recording. */
const FAR_AWAY = 1e9

/** Follows an audio element and steers it. */
export function useAudioPlayback(element: Readonly<Ref<HTMLAudioElement | null>>) {
  const isPlaying = ref(false)
  const hasFailed = ref(false)
  const currentTime = ref(0)
  const duration = ref(0)
  let isMeasuring = false

  /** A recording made in a browser doesn't say how long it is: only a jump to its end tells. */
  function readDuration({ currentTarget: audio }: Event): void {
    if (!(audio instanceof HTMLAudioElement) || Number.isNaN(audio.duration)) return
    if (audio.duration === Infinity) {
      if (!isMeasuring) audio.currentTime = FAR_AWAY
      isMeasuring = true
      return
    }
    if (isMeasuring) audio.currentTime = 0
    isMeasuring = false
    duration.value = audio.duration
  }

  function reset(): void {
    isMeasuring = false
    isPlaying.value = false
    hasFailed.value = false
    currentTime.value = 0
    duration.value = 0
  }

  useEventListener(element, ['loadedmetadata', 'durationchange'], readDuration)
  useEventListener(element, 'timeupdate', () => {
    if (!isMeasuring) currentTime.value = element.value?.currentTime ?? 0
  })
  useEventListener(element, 'play', () => (isPlaying.value = true))
  useEventListener(element, ['pause', 'ended'], () => (isPlaying.value = false))
  useEventListener(element, 'emptied', reset)
  useEventListener(element, 'error', () => (hasFailed.value = true))

  return {
    isPlaying,
    hasFailed,
    currentTime,
    duration,
    toggle(): void {
      if (isPlaying.value) element.value?.pause()
      // A refusal shows: the element reports an error, or simply stays paused.
      else element.value?.play().catch(() => undefined)
    },
    /** Takes a part of the whole, from 0 to 1. */
    seek(part: number): void {
      if (element.value && duration.value) element.value.currentTime = part * duration.value
    },
  }
}

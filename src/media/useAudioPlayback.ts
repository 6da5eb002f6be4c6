import { useEventListener } from '@vueuse/core'
import { computed, ref, type Ref } from 'vue'

/** A position in seconds beyond the end of any recording. */
const FAR_AWAY = 1e9

/**
 * The state and controls of an audio element. Firefox learns the length of a recording only at its end:
 * until then it is `getLength`'s, or 0 when unknown, and nobody can jump.
 */
export function useAudioPlayback(
  element: Readonly<Ref<HTMLAudioElement | null>>,
  getLength: () => number | undefined = () => undefined,
) {
  const isPlaying = ref(false)
  const hasFailed = ref(false)
  const currentTime = ref(0)
  const ownDuration = ref(0)
  const duration = computed(() => ownDuration.value || getLength() || 0)
  let isMeasuring = false

  /** Recordings made in a browser have an infinite duration until a jump to the end determines it. */
  function readDuration({ currentTarget: audio }: Event): void {
    if (!(audio instanceof HTMLAudioElement) || Number.isNaN(audio.duration)) return
    if (audio.duration === Infinity) {
      if (!isMeasuring) audio.currentTime = FAR_AWAY
      isMeasuring = audio.seeking
      return
    }
    if (isMeasuring) audio.currentTime = 0
    isMeasuring = false
    ownDuration.value = audio.duration
  }

  function reset(): void {
    isMeasuring = false
    isPlaying.value = false
    hasFailed.value = false
    currentTime.value = 0
    ownDuration.value = 0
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
    canSeek: computed(() => ownDuration.value > 0),
    toggle(): void {
      if (isPlaying.value) element.value?.pause()
      // Ignored: the element reports an error event or simply stays paused.
      else element.value?.play().catch(() => undefined)
    },
    /** Jumps to a position given as a fraction of the duration. */
    seek(part: number): void {
      if (element.value) element.value.currentTime = part * ownDuration.value
    },
  }
}

/*
 * Plays the intro film and reports the background colour, scale and end to its caller. While the
 * film runs, every animation frame reads its time and passes on only changed values. The end is
 * reported at most once, and the abort signal doubles as the mark that playback is over.
 */
import { introBackgroundAt, introScaleAt, isIntroDarkAt } from './timing'

/**
 * Milliseconds from the start, which also limit the wait for a page that never gets ready.
 */
const LONGEST = 8000
/** Seconds in which the rest of the film is played once the page behind it is ready. */
const REVEAL_TIME = 1.6
const HIGHEST_RATE = 2

type Ending = 'ended' | 'error' | 'timeout' | 'autoplay-blocked'

interface PlaybackOptions {
  video: HTMLVideoElement
  coverScale?: number
  onBackground: (colour: string, isDark: boolean) => void
  onScale: (scale: number) => void
  onFinished: (reason: Ending) => void
}

/** Plays the film once and keeps its last frame until the page behind it is ready. */
export function startIntroPlayback(options: PlaybackOptions) {
  const { video, coverScale = 1, onBackground, onScale, onFinished } = options
  const listening = new AbortController()
  const { signal } = listening
  let isReady = false
  let frame = 0
  let background = ''
  let scale = 0

  function stop(): void {
    listening.abort()
    clearTimeout(timer)
    cancelAnimationFrame(frame)
  }

  // Stops first, so that later events or a stop call from onFinished change nothing.
  function finish(reason: Ending): void {
    if (signal.aborted) return
    stop()
    onFinished(reason)
  }

  function paint(): void {
    const { currentTime: time } = video
    const colour = introBackgroundAt(time)
    if (colour !== background) onBackground((background = colour), isIntroDarkAt(time))
    const size = introScaleAt(time, coverScale)
    if (size !== scale) onScale((scale = size))
  }

  function follow(): void {
    paint()
    frame = requestAnimationFrame(follow)
  }

  // With 2.4 s left the rate is 2.4 / 1.6 = 1.5; 4 s would need 2.5 and get 2. An unknown duration
  // gives 1.
  function adjustRate(): void {
    if (!isReady) return
    const left = video.duration - video.currentTime
    const rate = left > 0 && Number.isFinite(left) ? left / REVEAL_TIME : 1
    video.playbackRate = Math.min(HIGHEST_RATE, Math.max(1, rate))
  }

  const timer = setTimeout(() => finish('timeout'), LONGEST)
  // If the page isn't ready, the last frame stays and markReady finishes instead.
  video.addEventListener('ended', () => isReady && finish('ended'), { signal })
  video.addEventListener('error', () => finish('error'), { signal })
  video.addEventListener(
    'playing',
    () => {
      adjustRate()
      // The event fires again after stalls; two frame loops must not run side by side.
      cancelAnimationFrame(frame)
      follow()
    },
    { signal },
  )
  paint()
  video.play().catch(() => finish('autoplay-blocked'))

  return {
    markReady(): void {
      if (isReady || signal.aborted) return
      isReady = true
      if (video.ended) finish('ended')
      else adjustRate()
    },
    stop,
  }
}

const SWIPE_DISTANCE = 45

/** Whether the page was enlarged with two fingers; one finger then moves it. */
export const isZoomedIn = (): boolean => (window.visualViewport?.scale ?? 1) > 1

/** Reports horizontal swipes with one finger: 1 for the next picture, -1 for the previous one. */
export function useSwipe(onSwipe: (step: 1 | -1) => void) {
  let start: number | undefined

  return {
    startSwipe({ touches }: TouchEvent): void {
      start = touches.length === 1 ? touches[0]?.clientX : undefined
    },
    endSwipe({ changedTouches }: TouchEvent): void {
      const end = changedTouches[0]?.clientX
      if (start === undefined || end === undefined) return
      const distance = end - start
      start = undefined
      if (isZoomedIn()) return
      if (Math.abs(distance) >= SWIPE_DISTANCE) onSwipe(distance < 0 ? 1 : -1)
    },
  }
}

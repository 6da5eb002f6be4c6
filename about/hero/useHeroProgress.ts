import { onMounted, onUnmounted, readonly, ref, type Ref } from 'vue'

import { clamp01 } from '../ramp'

declare global {
  interface Window {
    /** Set by tools that print the page: shows the finished picture. */
    __PRINT_MODE__?: boolean
  }
}

/** The `top` of the sticky stage on narrow screens: the height of the top bar. */
const STICKY_TOP = 64

/** On wide screens the whole section is pinned while the progress goes from 0 to 1. */
function measureWide(section: Element): number {
  const { top, height } = section.getBoundingClientRect()
  const total = height - innerHeight
  return total > 0 ? clamp01(-top / total) : 0
}

/** On narrow screens only the stage sticks. The progress starts when the stage reaches its sticky place. */
function measureNarrow(section: Element, stage: Element): number {
  if (stage.getBoundingClientRect().top > STICKY_TOP + 1) return 0
  return clamp01(1 - (section.getBoundingClientRect().bottom - innerHeight) / innerHeight)
}

/** The scroll progress through the hero, from 0 to 1. */
export function useHeroProgress(
  section: Readonly<Ref<Element | null>>,
  stage: Readonly<Ref<Element | null>>,
): Readonly<Ref<number>> {
  const progress = ref(0)
  let stop = () => {}

  onMounted(() => {
    const { __PRINT_MODE__: isPrinted } = window
    if (isPrinted) {
      progress.value = 1
      return
    }
    const narrow = matchMedia('(max-width: 960px)')
    let frame = 0

    function measure(): void {
      if (!section.value || !stage.value) return
      const measured = narrow.matches
        ? measureNarrow(section.value, stage.value)
        : measureWide(section.value)
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => (progress.value = measured))
    }

    addEventListener('scroll', measure, { passive: true })
    narrow.addEventListener('change', measure)
    stop = () => {
      removeEventListener('scroll', measure)
      narrow.removeEventListener('change', measure)
      cancelAnimationFrame(frame)
    }
    measure()
  })
  onUnmounted(() => stop())

  return readonly(progress)
}

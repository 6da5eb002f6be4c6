import { onMounted, onUnmounted } from 'vue'

/**
 * Fades in elements with the class "reveal" when they first become visible. The script hides them, so that
 * without it all text is visible, and elements already in view stay.
 */
export function useReveals(): void {
  let observer: IntersectionObserver | undefined

  function show(element: Element): void {
    element.classList.add('is-in')
    observer?.unobserve(element)
  }

  onMounted(() => {
    const elements = document.querySelectorAll('.reveal')
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) {
      for (const element of elements) element.classList.add('is-in')
      return
    }
    if (!('IntersectionObserver' in window)) return
    observer = new IntersectionObserver(
      (entries) => {
        for (const { target, isIntersecting, intersectionRatio } of entries) {
          const isFirstLook = !target.classList.contains('is-waiting')
          if (isIntersecting || (isFirstLook && intersectionRatio > 0)) show(target)
          else target.classList.add('is-waiting')
        }
      },
      { threshold: 0.15 },
    )
    for (const element of elements) observer.observe(element)
  })

  onUnmounted(() => observer?.disconnect())
}

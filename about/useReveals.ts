import { onMounted, onUnmounted } from 'vue'

/**
 * Fades in whatever carries the class "reveal" when it first comes into view. It is hidden here and not
 * by the stylesheet alone: without this script all text stands there, and what people see stays.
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

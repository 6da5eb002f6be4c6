import type { QueryClient } from '@tanstack/vue-query'
import { createApp, h, ref } from 'vue'

import { isIOS, isNative } from '@/core/platform'

/** Milliseconds within which a page starts its requests after it was mounted. */
const ASKING_TIME = 250

export function shouldShowIntroSplash(): boolean {
  if (!isNative() || !isIOS()) return false
  try {
    return !matchMedia('(prefers-reduced-motion: reduce)').matches
  } catch {
    return true
  }
}

/** Calls `onReady` once no query is loading any more. Returns a function that stops waiting. */
function awaitData(queryClient: QueryClient, onReady: () => void): () => void {
  let unsubscribe: (() => void) | undefined
  const check = (): void => {
    if (queryClient.isFetching() > 0) return
    unsubscribe?.()
    onReady()
  }
  const timer = setTimeout(() => {
    unsubscribe = queryClient.getQueryCache().subscribe(check)
    check()
  }, ASKING_TIME)
  return () => {
    clearTimeout(timer)
    unsubscribe?.()
  }
}

/** Shows the intro film over the first page on iPhones; it removes itself at its end. */
export async function showIntro(queryClient: QueryClient): Promise<void> {
  if (!shouldShowIntroSplash()) return
  const { default: IntroSplash } = await import('./IntroSplash.vue')
  const isReady = ref(false)
  const stopWaiting = awaitData(queryClient, () => (isReady.value = true))
  const host = document.body.appendChild(document.createElement('div'))
  const intro = createApp(() =>
    h(IntroSplash, {
      ready: isReady.value,
      onDone() {
        stopWaiting()
        intro.unmount()
        host.remove()
      },
    }),
  )
  intro.mount(host)
}

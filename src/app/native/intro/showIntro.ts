import type { QueryClient } from '@tanstack/vue-query'
import { createApp, h, ref } from 'vue'

import { isIOS, isNative } from '@/core/platform'

/** Pages ask for their data a moment after they stand. */
const ASKING_TIME = 250

export function shouldShowIntroSplash(): boolean {
  if (!isNative() || !isIOS()) return false
  try {
    return !matchMedia('(prefers-reduced-motion: reduce)').matches
  } catch {
    return true
  }
}

/** Calls back once the first page has what it asked for. */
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

/** Stands over the first page on an iPhone, and ends by itself. */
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
